/*
 * Picks a short sentence by its key from tables built into the code, so no other texts have to be
 * loaded first. The language is that of the last look, or the browser's when none was kept; it is
 * reduced to the name of one table, and English stands in where there is none. The code in
 * session.ts asks for the sentences and button labels here and passes them to showNotice.
 */
import { lastLook } from "./LastLook.ts";

/**
 * Texts of the moments when the program itself isn't there to speak: before its start and after its end.
 * They are in the language in which the program was seen last, since the settings may not be at hand.
 */
const texts = {
  en: {
    openElsewhere: "Zelk is open in another window.",
    takenOver: "Zelk now runs in another window.",
    useHere: "Use it here",
    stopped: "Zelk has ended. Start it again to go on.",
    reconnecting: "The connection to Telegram's library was lost. Zelk is loading anew…",
    broken: "Telegram's library keeps stopping.",
    libraryMissing:
      "Telegram's library can't be used on this machine. The terminal in which Zelk runs says why.",
    diskFull: "The disk is full, so Telegram's library has stopped. Free some space, then go on.",
    unsaved: "Your settings can't be saved. Perhaps the disk is full.",
    tryAgain: "Try again",
  },
  de: {
    openElsewhere: "Zelk ist in einem anderen Fenster geöffnet.",
    takenOver: "Zelk läuft jetzt in einem anderen Fenster.",
    useHere: "Hier verwenden",
    stopped: "Zelk wurde beendet. Starte es neu, um fortzufahren.",
    reconnecting: "Die Verbindung zur Telegram-Bibliothek ist abgebrochen. Zelk lädt neu…",
    broken: "Die Telegram-Bibliothek bricht immer wieder ab.",
    libraryMissing:
      "Die Telegram-Bibliothek läuft auf diesem Gerät nicht. Das Terminal, in dem Zelk läuft, nennt den Grund.",
    diskFull:
      "Der Speicherplatz ist voll, deshalb hat die Telegram-Bibliothek angehalten. Schaffe etwas Platz und mach dann weiter.",
    unsaved: "Deine Einstellungen können nicht gespeichert werden. Vielleicht ist der Speicherplatz voll.",
    tryAgain: "Erneut versuchen",
  },
  fr: {
    openElsewhere: "Zelk est ouvert dans une autre fenêtre.",
    takenOver: "Zelk fonctionne maintenant dans une autre fenêtre.",
    useHere: "Utiliser ici",
    stopped: "Zelk est arrêté. Relance-le pour continuer.",
    reconnecting: "La connexion à la bibliothèque de Telegram est perdue. Zelk se recharge…",
    broken: "La bibliothèque de Telegram s’arrête sans cesse.",
    libraryMissing:
      "La bibliothèque de Telegram ne fonctionne pas sur cet appareil. Le terminal où tourne Zelk dit pourquoi.",
    diskFull:
      "Le disque est plein : la bibliothèque de Telegram s’est arrêtée. Libère de l’espace, puis continue.",
    unsaved: "Tes paramètres ne peuvent pas être enregistrés. Le disque est peut-être plein.",
    tryAgain: "Réessayer",
  },
  es: {
    openElsewhere: "Zelk está abierto en otra ventana.",
    takenOver: "Zelk funciona ahora en otra ventana.",
    useHere: "Usar aquí",
    stopped: "Zelk se ha cerrado. Inícialo de nuevo para continuar.",
    reconnecting: "Se perdió la conexión con la biblioteca de Telegram. Zelk se está recargando…",
    broken: "La biblioteca de Telegram se detiene una y otra vez.",
    libraryMissing:
      "La biblioteca de Telegram no funciona en este equipo. El terminal donde se ejecuta Zelk dice por qué.",
    diskFull: "El disco está lleno y la biblioteca de Telegram se ha detenido. Libera espacio y continúa.",
    unsaved: "No se pueden guardar tus ajustes. Quizá el disco esté lleno.",
    tryAgain: "Reintentar",
  },
  ja: {
    openElsewhere: "Zelkは別のウィンドウで開いています。",
    takenOver: "Zelkは別のウィンドウに移りました。",
    useHere: "ここで使う",
    stopped: "Zelkは終了しました。続けるにはもう一度起動してください。",
    reconnecting: "Telegramライブラリとの接続が切れました。Zelkを再読み込みしています…",
    broken: "Telegramライブラリが繰り返し停止しています。",
    libraryMissing:
      "この端末ではTelegramライブラリを使えません。理由はZelkを起動したターミナルに表示されています。",
    diskFull:
      "ディスクの空き容量がないため、Telegramライブラリが停止しました。空きを増やしてから続けてください。",
    unsaved: "設定を保存できません。ディスクがいっぱいかもしれません。",
    tryAgain: "再試行",
  },
  ko: {
    openElsewhere: "Zelk가 다른 창에서 열려 있어요.",
    takenOver: "이제 Zelk가 다른 창에서 실행돼요.",
    useHere: "여기서 사용",
    stopped: "Zelk가 종료됐어요. 계속하려면 다시 시작해 주세요.",
    reconnecting: "Telegram 라이브러리와의 연결이 끊겼어요. Zelk를 다시 불러오는 중…",
    broken: "Telegram 라이브러리가 계속 멈춰요.",
    libraryMissing:
      "이 기기에서는 Telegram 라이브러리를 사용할 수 없어요. 이유는 Zelk를 실행한 터미널에 표시돼요.",
    diskFull: "디스크가 가득 차서 Telegram 라이브러리가 멈췄어요. 공간을 확보한 뒤 계속해 주세요.",
    unsaved: "설정을 저장할 수 없어요. 디스크가 가득 찼을 수 있어요.",
    tryAgain: "다시 시도",
  },
  zhHans: {
    openElsewhere: "Zelk 已在另一个窗口中打开。",
    takenOver: "Zelk 现已在另一个窗口中运行。",
    useHere: "在此使用",
    stopped: "Zelk 已结束。请重新启动以继续。",
    reconnecting: "与 Telegram 库的连接已断开。Zelk 正在重新加载…",
    broken: "Telegram 库反复停止运行。",
    libraryMissing: "此设备无法使用 Telegram 库。原因见运行 Zelk 的终端。",
    diskFull: "磁盘已满，Telegram 库已停止运行。请腾出空间后继续。",
    unsaved: "无法保存你的设置。磁盘可能已满。",
    tryAgain: "重试",
  },
  zhHant: {
    openElsewhere: "Zelk 已在另一個視窗中開啟。",
    takenOver: "Zelk 現已在另一個視窗中執行。",
    useHere: "在此使用",
    stopped: "Zelk 已結束。請重新啟動以繼續。",
    reconnecting: "與 Telegram 程式庫的連線已中斷。Zelk 正在重新載入…",
    broken: "Telegram 程式庫反覆停止運作。",
    libraryMissing: "此裝置無法使用 Telegram 程式庫。原因請見執行 Zelk 的終端機。",
    diskFull: "磁碟已滿，Telegram 程式庫已停止運作。請騰出空間後繼續。",
    unsaved: "無法儲存你的設定。磁碟可能已滿。",
    tryAgain: "重試",
  },
};

/**
 * English sets the keys. A sentence that another table lacks makes the lookup in noticeText fail
 * the type check instead of showing nothing. The keys libraryMissing and diskFull are also reasons
 * for which a session ends, and session.ts passes them on as they are, so they can't be renamed
 * here alone.
 */
type NoticeText = keyof typeof texts.en;

/**
 * The default is worked out at each call, so it follows the look kept last. A given language must
 * be a well-formed tag: Intl.Locale throws a RangeError for one like "de_DE", with an underscore.
 */
export function noticeText(key: NoticeText, language = lastLook().language): string {
  // Adds the likely script and region, so that short tags can be told apart as well: "zh" becomes
  // zh-Hans-CN, "zh-TW" becomes zh-Hant-TW, and "de-AT" still has the language "de".
  const { language: name, script, region } = new Intl.Locale(language).maximize();
  const isTraditional = script === "Hant" || ["TW", "HK", "MO"].includes(region ?? "");
  // Only Chinese has two tables, named by script, since its language code alone doesn't tell which
  // one is meant; for the rest the language code is the table's name. "zh-HK" thus ends at zhHant,
  // and "fr-CA" at fr.
  const table = name === "zh" ? (isTraditional ? "zhHant" : "zhHans") : name;
  // Whether the table exists is asked first because the name may be any language: "it" has no
  // table, and reading a key from undefined would throw. Italian users thus read English.
  return (Object.hasOwn(texts, table) ? texts[table as keyof typeof texts] : texts.en)[key];
}
