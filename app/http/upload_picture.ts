// Sends a picture to the backend, which keeps it and tells where.
import { always, record, required, text } from '../model/codec';
import { type Answer, ask } from './ask';
import { ServiceUrl } from './service_url';
import { signedIn } from './signed_in';

/** What a picture is for, as the backend numbers it. */
export const PictureKind = {
  FACE: 1,
  ID_CARD_FRONT: 2,
  ROOM_COVER: 3,
  VIDEO_COVER: 5,
  ID_CARD_BACK: 6,
  ID_CARD_IN_HAND: 7,
} as const;
export type PictureKind = (typeof PictureKind)[keyof typeof PictureKind];

const Upload = record('Upload', { path: required(always(text)) });

/** Answers the picture's path. Whoever else is signed in by then has nothing to do with it. */
export async function uploadPicture(jpeg: Blob, kind: PictureKind): Promise<Answer<string>> {
  const form = new FormData();
  form.set('uFile', jpeg, 'picture.jpg');
  form.set('type', String(kind));
  const user = signedIn.id;
  const sent = await ask.upload(ServiceUrl.DO_COMMON_UPLOAD, form, (json) => Upload.fromJson(json).path);
  return signedIn.id === user ? sent : { ok: false, message: '' };
}
