// Everything the page says, and the three places it knows.
export const languages = {en: 'English', de: 'Deutsch', ar: 'عربي'};

/**
 * Each language needs the same keys. The subtitle is found through data-say, the place names are
 * painted by drawTown, which leaves out a missing one, and the rest fill the card and the welcome.
 * A new language also needs a button in languages and its words in every place, since showCard
 * takes them apart without asking whether they exist.
 */
export const words = {
  en: {
    subtitle: 'Three stories by the water', metres: 'metres from you', near: 'You are here', begin: 'Come ashore',
    welcome: 'In 1742 there was no town here, only a bay and eleven people with wet feet. Choose a flag, walk there, and look through your camera.',
    market: 'Market', church: 'St. Nicholas', light: 'Old Light', quay: 'Customs Quay',
  },
  de: {
    subtitle: 'Drei Geschichten am Wasser', metres: 'Meter von dir', near: 'Du bist da', begin: 'An Land gehen',
    welcome: '1742 gab es hier keine Stadt, nur eine Bucht und elf Leute mit nassen Füßen. Wähle eine Flagge, geh hin und schau durch deine Kamera.',
    market: 'Markt', church: 'St. Nikolai', light: 'Alter Leuchtturm', quay: 'Zollkai',
  },
  ar: {
    subtitle: 'ثلاث حكايات على الماء', metres: 'مترًا منك', near: 'أنت هنا', begin: 'انزل إلى البر',
    welcome: 'في عام 1742 لم تكن هنا بلدة، بل خليج وأحد عشر شخصًا بأقدام مبتلّة. اختر راية وامشِ إليها وانظر من خلال كاميرتك.',
    market: 'ساحة السوق', church: 'كنيسة القديس نيكولاس', light: 'المنارة القديمة', quay: 'رصيف الجمارك',
  },
};

/**
 * The order matters: it gives the numbers on the flags and the card, and the first place is chosen
 * at the start. Longitude comes before latitude; the first two places share theirs and lie about
 * 93 metres apart, north to south. The words are title, text and button, in that order, and the id
 * is what load-station sends.
 */
export const places = [
  {id: '001', at: [10.9550383, 54.610949], picture: 'landing.jpg', words: {
    en: ['The first ship', 'She came two days late, with salt, tar and eleven passengers.', 'See her arrive'],
    de: ['Das erste Schiff', 'Es kam zwei Tage zu spät, mit Salz, Teer und elf Reisenden.', 'Sieh es ankommen'],
    ar: ['السفينة الأولى', 'وصلت متأخّرة يومين تحمل الملح والقار وأحد عشر راكبًا.', 'شاهدها تصل']}},
  {id: '002', at: [10.9550383, 54.6117844], picture: 'weigh-house.jpg', words: {
    en: ['The weighed whale', 'It belonged to the town, if the town could say what it weighed.', 'Bring it here'],
    de: ['Der gewogene Wal', 'Er gehörte der Stadt, wenn sie sagen konnte, was er wog.', 'Bringt ihn her'],
    ar: ['الحوت الموزون', 'كان ملكًا للبلدة إن استطاعت أن تعرف وزنه.', 'هاتوه إلى هنا']}},
  {id: '003', at: [10.9591567, 54.6127187], picture: 'old-light.jpg', words: {
    en: ['The old light', 'The keeper counted the ships each night. One was always missing.', 'Climb up to him'],
    de: ['Das alte Licht', 'Der Wärter zählte jede Nacht die Schiffe. Eines fehlte immer.', 'Steig zu ihm hinauf'],
    ar: ['المنارة القديمة', 'كان الحارس يعدّ السفن كل ليلة، وكانت واحدة تغيب دائمًا.', 'اصعد إليه']}},
];
