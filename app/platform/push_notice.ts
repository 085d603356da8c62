// A notice to a phone, as the backend sends it.

export interface PushNotice {
  /** '1': a room, named by `id`. '2': the user `userId` has signed in on another device. */
  type: string;
  id?: string;
  userId?: string;
  title?: string;
  content?: string;
}

/** A notice as it reaches the app: when it arrives, and again when the user taps it. */
export interface PushMessage extends PushNotice {
  tapped: boolean;
}
