// Applications of members who want to broadcast.
import { ApplyInfo } from '../../app/model/broadcast';

const APPROVED = 1;
const UNDER_REVIEW = 2;
const REFUSED = 3;

type Form = Pick<ApplyInfo, 'roomTypeId' | 'realname' | 'idcard' | 'cardFront' | 'cardBack' | 'cardHand'>;

export class Applications {
  readonly #byMember = new Map<string, ApplyInfo>();

  of(memberId: string): ApplyInfo | undefined {
    return this.#byMember.get(memberId);
  }

  /** In place of an earlier one. */
  send(memberId: string, form: Form, now: number) {
    // A member who applies again keeps the time of the first application; only updateTime moves
    // on.
    const createTime = this.of(memberId)?.createTime ?? now;
    const application = {
      ...form,
      id: memberId,
      state: UNDER_REVIEW,
      reason: '',
      createTime,
      updateTime: now,
    };
    // The map holds one application per member, so a new form wipes an earlier decision and its
    // reason and puts the state back to under review.
    this.#byMember.set(memberId, ApplyInfo.create(application));
  }

  decide(memberId: string, isApproved: boolean, reason: string, now: number) {
    const application = this.of(memberId);
    if (!application) return undefined;
    // This changes the stored object itself, so of() shows the decision at once. Without an
    // application nothing is stored and the result is undefined.
    application.state = isApproved ? APPROVED : REFUSED;
    application.reason = isApproved ? '' : reason;
    application.updateTime = now;
    return application;
  }
}
