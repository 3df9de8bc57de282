/** TDLib's message ids are the server's times this. What waits to be sent has ids between them. */
export const messageIdStep = 2 ** 20;
