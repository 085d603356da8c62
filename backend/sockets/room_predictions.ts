// The predictions of the live rooms as their chats hear of them: opened, staked on, closed and decided.
import type { Json } from '../../app/model/codec';
import { Answers } from '../answers';
import { unixNow } from '../clock';
import { Refusal } from '../refusal';
import { drawResult, isOpen, makePrediction, pool, settle, type Prediction } from '../world/predictions';
import type { Room } from '../world/rooms';
import type { World } from '../world/world';

/** How long after the end of staking a prediction waits for its result, in seconds. */
const RESULT_AFTER = 20;

type News = { id: string; body: string; time: number };

export class RoomPredictions {
  constructor(
    private readonly world: World,
    private readonly tell: (room: Room, news: News) => void,
  ) {}

  /** Opens one, closes staking on the newest, or gives its result. */
  happen(room: Room, action: string, answer: number, seconds: number) {
    const now = unixNow();
    const newest = room.prophesies.find((prediction) => prediction.answerTime === 0);
    if (action === 'open') return this.#open(room, seconds).id;
    if (!newest) throw new Refusal('no prediction is waiting');
    if (action === 'close') {
      newest.endTime = now;
      this.tell(room, news('im.prophesy.close', { prophesyId: newest.id }));
    } else if (action === 'finish') this.#finish(room, newest, answer);
    else throw new Refusal('open, close or finish');
    return newest.id;
  }

  announceStakes(room: Room, prediction: Prediction, userId: string) {
    const body = {
      userId,
      prophesyId: prediction.id,
      wager1: pool(prediction, 1),
      wager2: pool(prediction, 2),
    };
    this.tell(room, news('im.wager', body));
  }

  /** Time goes on in rooms that nobody watches: gives the results that are due. */
  settleOverdue(room: Room, now: number) {
    for (const prediction of room.prophesies) {
      if (prediction.answerTime === 0 && now > prediction.endTime + RESULT_AFTER) {
        this.#finish(room, prediction, drawResult(this.world.random));
      }
    }
  }

  /** In the rooms that have predictions one follows the other. */
  goOn(room: Room) {
    if (room.layout !== 1 || !room.live) return;
    const now = unixNow();
    this.settleOverdue(room, now);
    const [latest] = room.prophesies;
    if (!latest || (!isOpen(latest, now) && now > latest.answerTime + 60 && latest.answerTime > 0)) {
      this.#open(room, 240);
    }
  }

  #open(room: Room, seconds: number) {
    const now = unixNow();
    const prediction = {
      ...makePrediction(this.world.random, now),
      endTime: now + seconds,
      answer: 0,
      answerTime: 0,
    };
    room.prophesies.unshift(prediction);
    const record = new Answers(this.world, null).prediction(prediction, room.id);
    this.tell(room, news('im.prophesy', record));
    return prediction;
  }

  #finish(room: Room, prediction: Prediction, answer: number) {
    settle(prediction, answer, this.world.members, unixNow());
    this.tell(room, news('im.prophesy.finish', { prophesyId: prediction.id, answer }));
  }
}

function news(id: string, body: Json): News {
  return { id, body: JSON.stringify(body), time: unixNow() };
}
