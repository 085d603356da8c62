/** What the app shows to its user. */
const TEXTS: Readonly<Record<number, string>> = { 400: '文件无法识别，请换一个' };

/** Ends a request with a status. */
export class Refused extends Error {
  constructor(
    readonly statusCode: number,
    message = TEXTS[statusCode] ?? `Refused with ${statusCode}`,
  ) {
    super(message);
  }
}
