const mostWords = 30;

/** In the languages that the program asks for: headline and next step. */
const phrases: Readonly<Record<string, readonly [title: string, todo: string]>> = {
  English: ["What the chat was about", "Answer the last question"],
  German: ["Worum es im Chat ging", "Die letzte Frage beantworten"],
  French: ["Ce dont on a parlé", "Répondre à la dernière question"],
  Spanish: ["De qué se habló en el chat", "Responder a la última pregunta"],
  Japanese: ["チャットの話題", "最後の質問に答える"],
  Korean: ["채팅에서 나눈 이야기", "마지막 질문에 답하기"],
  "Simplified Chinese": ["聊天要点", "回复最后一个问题"],
  "Traditional Chinese": ["聊天重點", "回覆最後一個問題"],
};

/** Picks the longest messages, which usually say the most, and keeps their order. */
export function summaryReply(request: string): string {
  // Reads a line such as "Reply in German only."; without one, or with a language that has no
  // phrases, the reply is in English.
  const language = /^Reply in (.+) only\.$/m.exec(request)?.[1] ?? "English";
  const [title, todo] = phrases[language] ?? phrases.English!;
  const messages =
    request
      .split(/^Messages:$/m)[1]
      ?.trim()
      .split("\n") ?? [];
  // Repeated messages are dropped first, so that one text can't take two of the three places.
  const longest = new Set([...new Set(messages)].sort((one, other) => other.length - one.length).slice(0, 3));
  const points = [...longest]
    .sort((one, other) => messages.indexOf(one) - messages.indexOf(other))
    .map((message, index) => `${index + 1}. ${message.split(" ").slice(0, mostWords).join(" ")}`);
  // Counts the full-width question mark of Chinese and Japanese too.
  const hasQuestion = messages.some((message) => /[?？]$/.test(message));
  return [`Title: ${title}`, ...points, `Todo: ${hasQuestion ? todo : "none"}`].join("\n");
}
