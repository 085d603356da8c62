// What every part of the backend needs to refuse a request and to tell the time.

/** The request is refused with this status and message. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly status = 400,
  ) {
    super(message);
  }
}

export const unixNow = () => Math.floor(Date.now() / 1000);
