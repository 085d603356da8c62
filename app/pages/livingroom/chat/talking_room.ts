// What a room's chat needs to be drawn: a viewer's open room has it, and an anchor's broadcast.
import type { AnchorEntity } from '../../../model/anchor_entity';
import type { RoomGifts } from '../gifts/room_gifts';
import type { RoomChat } from './room_chat';

export interface TalkingRoom {
  readonly id: string;
  readonly anchorEntity: AnchorEntity;
  readonly chat: RoomChat;
  readonly gifts: RoomGifts;
  /** Shows the card of who broadcasts. */
  openAnchor(): void;
  /** Shows a member's card. */
  openPerson(userid: string | null): void;
}
