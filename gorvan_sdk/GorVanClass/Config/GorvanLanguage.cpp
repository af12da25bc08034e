#include "gorvan_sdk/GorVanClass/Config/GorvanLanguage.h"

#include "engine/base/Device.h"

#include <algorithm>

using namespace engine;

namespace {

struct ConsentTexts {
    Language language;
    const char* sentence;
    const char* link;
    const char* button;
};

// clang-format off
constexpr ConsentTexts kTexts[] = {
    {Language::English,
     "To continue, you need to confirm that you have read and agree to our Privacy Policy",
     "Privacy Policy", "Accept"},
    {Language::Chinese,
     "要继续游戏，您需要确认您已经阅读并且同意我们的《隐私政策》",
     "隐私政策", "接受"},
    {Language::French,
     "Pour continuer, vous devez confirmer que vous avez lu et accepté notre Politique de confidentialité",
     "Politique de confidentialité", "Acceptez"},
    {Language::Italian,
     "Per continuare, è necessario confermare di aver letto e accettato la nostra Informativa sulla privacy",
     "Informativa sulla privacy", "accettare"},
    {Language::German,
     "Um fortzufahren, müssen Sie bestätigen, dass Sie unsere Datenschutzrichtlinie gelesen haben und ihr zustimmen",
     "Datenschutz-Bestimmungen", "Akzeptieren"},
    {Language::Spanish,
     "Para continuar, debe confirmar que ha leído y acepta nuestra Política de privacidad",
     "Política de privacidad", "Aceptar"},
    {Language::Russian,
     "Чтобы продолжить, вам необходимо подтвердить, что вы прочитали и согласны с нашей Политикой конфиденциальности",
     "политика конфиденциальности", "принимать"},
    {Language::Korean,
     "계속하려면 개인 정보 보호 정책을 읽고 동의했는지 확인해야합니다.",
     "개인 정보 보호 정책", "동의"},
    {Language::Japanese,
     "続行するには、あなたが私たちのプライバシーポリシーを読み、同意したことを確認する必要があります",
     "プライバシーポリシー", "同意する"},
    {Language::Hungarian,
     "A folytatáshoz meg kell erősítenie, hogy elolvastad és elfogadtad az adatvédelmi irányelveinket",
     "Adatvédelmi irányelvek", "elfogad"},
    {Language::Portuguese,
     "Para continuar, você precisa confirmar que leu e concorda com nossa Política de Privacidade",
     "Política de Privacidade", "Aceitar"},
    {Language::Arabic,
     "للمتابعة ، تحتاج إلى تأكيد أنك قد قرأت سياسة الخصوصية الخاصة بنا وتوافق عليها",
     "سياسة الخصوصية", "قبول"},
    {Language::Polish,
     "Aby kontynuować, musisz potwierdzić, że przeczytałeś i akceptujesz naszą Politykę prywatności",
     "Polityka prywatności", "Akceptuj"},
    {Language::Turkish,
     "Devam etmek için Gizlilik Politikamızı okuduğunuzu ve kabul ettiğinizi onaylamanız gerekir",
     "Gizlilik Politikası", "Kabul etmek"},
    {Language::Ukrainian,
     "Щоб продовжити, потрібно підтвердити, що прочитали та погоджуєтеся з нашою Політикою конфіденційності",
     "Політика конфіденційності", "Прийміть"},
    {Language::Romanian,
     "Pentru a continua, trebuie să confirmați că ați citit și sunteți de acord cu Politica de confidențialitate",
     "Politica de confidentialitate", "Accept"},
    {Language::Bulgarian,
     "За да продължите, трябва да потвърдите, че сте прочели и приемете нашата Декларация за поверителност",
     "Правила за поверителност", "приемам"},
    {Language::Thai,
     "หากต้องการดำเนินการต่อคุณต้องยืนยันว่าคุณได้อ่านและยอมรับนโยบายส่วนบุคคลของเราแล้ว",
     "นโยบายส่วนบุคคล", "ยอมรับ"},
    {Language::Hindi,
     "जारी रखने के लिए, आपको यह पुष्टि करने की आवश्यकता है कि आपने हमारी गोपनीयता नीति को पढ़ लिया है और उससे सहमत हूं",
     "गोपनीयता नीति", "स्वीकार करना"},
    {Language::Malay,
     "Untuk meneruskan, anda perlu mengesahkan bahawa anda telah membaca dan bersetuju dengan Dasar Privasi kami",
     "Dasar Privasi", "Terima"},
    {Language::Indonesian,
     "Untuk melanjutkan, Anda perlu mengonfirmasi bahwa Anda telah membaca dan menyetujui Kebijakan Privasi kami",
     "Kebijakan Privasi", "Terima"},
    {Language::Vietnamese,
     "Để tiếp tục, bạn cần xác nhận rằng bạn đã đọc và đồng ý với Chính sách bảo mật của chúng tôi",
     "Chính sách bảo mật", "Chấp nhận"},
    {Language::Filipino,
     "Upang magpatuloy, kailangan mong kumpirmahin na iyong nabasa at sumang-ayon sa aming Patakaran sa Pagkapribado",
     "Patakaran sa Pagkapribado", "Tanggapin"},
};
// clang-format on
constexpr const ConsentTexts& kEnglish = kTexts[0];

} // namespace

const char* GorvanLanguage::_privacyDes = kEnglish.sentence;
const char* GorvanLanguage::_privacyLink = kEnglish.link;
const char* GorvanLanguage::_privacyButton = kEnglish.button;

void GorvanLanguage::init() {
    const auto* found = std::ranges::find(kTexts, Device::current().language(), &ConsentTexts::language);
    const ConsentTexts& texts = found == std::end(kTexts) ? kEnglish : *found;
    _privacyDes = texts.sentence;
    _privacyLink = texts.link;
    _privacyButton = texts.button;
}
