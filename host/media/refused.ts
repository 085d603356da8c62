/** Ends a request with a status. */
export class Refused extends Error {
  constructor(readonly statusCode: number) {
    super(`Refused with ${statusCode}`);
  }
}
