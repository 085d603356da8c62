// A room's connection to its chat service.
import { Constant } from '../../../constant/constant';
import { type Connection, openConnection } from '../../../platform/connection';
import { type RoomFrame, readFrame, sentFrames } from './room_protocol';
import { signedIn } from '../../../http/signed_in';

/** `take` gets what the service sends; each new connection begins with "im.connect". */
export function connectToRoom(roomId: string, take: (frame: RoomFrame) => void): Connection {
  return openConnection(
    {
      // The host takes the secure way where there is one.
      address: () => Constant.imUrl && `ws://${Constant.imUrl}/ws`,
      protocol: roomId,
      healthEvery: 3000,
      greeting: greeting(),
      farewell: sentFrames.disconnect(),
      takesEveryLogin: true,
    },
    (text) => {
      const frame = readFrame(text);
      if (frame) take(frame);
    },
  );
}

/** Tells the service who is signed in. */
export function greeting(): string[] {
  return [...(signedIn.user ? [sentFrames.check(signedIn.copy())] : []), sentFrames.userList()];
}
