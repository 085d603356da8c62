// The agent programme: who brings in others, what that earns, and whom.
import { always, int, real, record, text, truth, type RecordOf } from './codec';

/** An agent's account. Amounts are in yuan. */
export const Agent = record('Agent', {
  id: always(text),
  username: always(text),
  type: always(text),
  account: always(text),
  ratio: always(real),
  number: always(int),
  newMember: always(int),
  newSettlement: always(int),
  income: always(real),
  cashout: always(real),
  cashoutDate: always(int),
  status: always(truth),
  remarks: always(text),
  addTime: always(int),
});
export type Agent = RecordOf<typeof Agent>;

/** A day's income; `date` is written as one number, 20210305. */
export const Profit = record('Profit', {
  id: always(text),
  agentId: always(text),
  recharge: always(real),
  income: always(real),
  number: always(int),
  date: always(int),
  status: always(truth),
  nickname: always(text),
  face: always(text),
});
export type Profit = RecordOf<typeof Profit>;

/** Somebody whom the agent has brought in. */
export const MembersResponse = record('MembersResponse', {
  id: always(text),
  agentId: always(text),
  userId: always(text),
  income: always(real),
  recharge: always(real),
  rechargeTime: always(int),
  addTime: always(int),
  nickname: always(text),
  face: always(text),
});
export type MembersResponse = RecordOf<typeof MembersResponse>;
