// Agents bring in members, and get a share of what these pay for diamonds.
import { Agent, MembersResponse, Profit } from '../../app/model/agent';
import { Refusal, unixNow, type Api, type Call } from '../api';
import { dateOf, startOfDay, startOfMonth } from '../clock';
import type { Order } from '../world/orders';

/** Per cent. */
const SHARE = 20;
/**
 * Seven days in seconds, 604,800, to match the unix times it is taken from.
 */
const NEW_FOR = 7 * 86_400;

/**
 * Prices are in hundredths of a yuan, so orders of 1000 and 550 make 15.5. The fraction is kept
 * here, and the callers round it down.
 */
const yuan = (orders: Order[]) => orders.reduce((sum, order) => sum + order.package.price, 0) / 100;
/**
 * Whole yuan, rounded down for each order before adding. An order of 900 earns 1.8, counted as 1,
 * so two of them give 2, where rounding the sum would give 3. Totals for days and members agree
 * with the overall one only because of this.
 */
const incomeOf = (orders: Order[]) =>
  orders.reduce((sum, order) => sum + Math.floor((order.package.price * SHARE) / 10_000), 0);

/** 5 March 2021 is 20210305. */
function dateNumber(time: number) {
  const { year, month, day } = dateOf(time);
  return year * 10_000 + month * 100 + day;
}

export function agentRoutes(api: Api) {
  const { members, orders } = api.world;

  // Every agent endpoint starts here: it refuses the signed-out and those who aren't agents, then
  // finds the members this agent brought and the orders they paid.
  function asked({ member }: Call) {
    const agent = member();
    if (!agent.isAgent) throw new Refusal('您还不是推广员');
    const brought = members.all.filter((each) => each.agentId === agent.id);
    return { agent, brought, paid: orders.paidBy(...brought.map(({ id }) => id)) };
  }

  // Earlier months are settled; today's income isn't among what waits for it yet.
  api.get('agent', (call) => {
    const { agent, brought, paid } = asked(call);
    const now = unixNow();
    // Income runs from the start of the month up to the start of today. On the first of a month
    // the two are equal, so income is 0 and everything earlier is in cashout.
    const [today, month] = [startOfDay(now), startOfMonth(now)];
    const cashout = incomeOf(paid.filter(({ paidAt }) => paidAt < month));
    return Agent.toJson(
      Agent.create({
        id: agent.id,
        username: agent.username,
        type: 'user',
        account: agent.phone,
        ratio: SHARE,
        number: brought.length,
        newMember: brought.filter(({ agentSince }) => agentSince > now - NEW_FOR).length,
        newSettlement: cashout > 0 ? 1 : 0,
        income: incomeOf(paid.filter(({ paidAt }) => paidAt >= month && paidAt < today)),
        cashout,
        cashoutDate: month,
        status: true,
        addTime: agent.createdAt,
      }),
    );
  });

  // As a text.
  api.get('agent/todayIncome', (call) => {
    const today = startOfDay(unixNow());
    return String(incomeOf(asked(call).paid.filter(({ paidAt }) => paidAt >= today)));
  });

  api.get('agent/dailyIncome/list', (call) => {
    const { agent, paid } = asked(call);
    const [from, to] = [call.fields.int('startTime'), call.fields.int('endTime')];
    const dates = new Set(paid.map(({ paidAt }) => dateNumber(paidAt)));
    // The request's startTime and endTime are day numbers such as 20210305, not unix times, and
    // both ends are included. Year, month and day stand in that order, so comparing numbers
    // compares dates. Newest comes first, and days without a paid order have no row.
    const wanted = [...dates].filter((date) => date >= from && date <= to).sort((a, b) => b - a);
    return wanted.map((date) => {
      const ofDay = paid.filter(({ paidAt }) => dateNumber(paidAt) === date);
      return Profit.toJson(
        Profit.create({
          id: `${agent.id}${date}`,
          agentId: agent.id,
          recharge: Math.floor(yuan(ofDay)),
          income: incomeOf(ofDay),
          number: new Set(ofDay.map(({ memberId }) => memberId)).size,
          date,
          status: true,
          nickname: agent.username,
          face: agent.face,
        }),
      );
    });
  });

  api.get('agent/user/list', (call) => {
    const { agent, brought, paid } = asked(call);
    const byTime = call.fields.text('orderCol', 'income') === 'time';
    const rows = brought.map((each) => {
      const own = paid.filter(({ memberId }) => memberId === each.id);
      return MembersResponse.create({
        id: `${agent.id}${each.id}`,
        agentId: agent.id,
        userId: each.id,
        income: incomeOf(own),
        recharge: Math.floor(yuan(own)),
        rechargeTime: own.at(-1)?.paidAt,
        addTime: each.agentSince,
        nickname: each.username,
        face: each.face,
      });
    });
    // Sorted before encoding, while the values are still plain numbers. Both orders run upwards,
    // and any orderCol other than "time" means income.
    rows.sort((a, b) => (byTime ? a.addTime - b.addTime : a.income - b.income));
    return rows.map(MembersResponse.toJson);
  });
}
