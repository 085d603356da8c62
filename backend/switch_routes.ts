// The switches for tests and developers.
import type { FastifyInstance } from 'fastify';
import { Fields, Refusal, unixNow, type Services } from './api';
import { liberties } from './liberties';
import { MatchAnswers } from './match_answers';
import { refuseStrangers } from './refusal';
import { sendNotice } from './sockets/notices';
import { type Switch, switchPage } from './switch_page';
import { ballTypes, letHappen, phaseOf } from './world/matches';
import { review } from './world/stories';
import type { World } from './world/world';

/**
 * The one list makes both the page and the routes, so a new entry appears in both. It is built
 * once at the start, and so are its examples with their ids.
 */
export function switchRoutes(server: FastifyInstance, services: Services) {
  const { world, switches, rooms, messages, push, streams, tv } = services;
  // Both finders throw when there is no such id, so a switch that looks up its target first
  // changes nothing on a wrong one.
  const room = (fields: Fields) => {
    const found = world.room(fields.text('roomId'));
    if (!found) throw new Refusal('no such room');
    return found;
  };
  const member = (fields: Fields) => {
    const found = world.members.find(fields.text('userId'));
    if (!found) throw new Refusal('no such member');
    return found;
  };

  const list: Switch[] = [
    {
      path: 'spoil',
      about:
        'Delays (ms) or fails the next answers of a path; method and message are optional, path * is all',
      example: 'path=live/list&next=1&delay=2000&status=500&message=服务器忙',
      // With a path alone this touches one answer, with neither delay nor status.
      run: (fields) =>
        switches.spoil({
          path: fields.text('path'),
          method: fields.text('method', ''),
          left: fields.int('next', 1),
          delay: fields.int('delay', 0),
          status: fields.int('status', 0),
          message: fields.text('message', '服务器忙，请重试！'),
        }),
    },
    {
      path: 'reverse',
      about: 'Waits for the next answers of a path and gives them in reverse order',
      example: 'path=search/room&next=2',
      run: (fields) => switches.reverse(fields.text('path'), fields.int('next', 2)),
    },
    {
      path: 'release',
      about: 'Announces a newer release in the configuration',
      example: 'version=2',
      run: (fields) => {
        switches.release = fields.int('version');
      },
    },
    {
      path: 'liberties',
      about: `Does what other backends may do as well: all, none, or some of these. ${Object.entries(
        liberties,
      )
        .map(([name, about]) => `<br><b>${name}</b>: ${about}`)
        .join('')}`,
      example: 'take=all',
      run: (fields) => switches.liberties.take(fields.text('take')),
    },
    {
      path: 'reset',
      about: 'Ends all of the above; what is held back is answered now',
      example: '',
      run: () => switches.reset(),
    },
    {
      path: 'push',
      about: 'Sends a notice to a phone, or to all: type 1 opens the room id, type 2 signs userId out',
      example: `type=1&id=${world.rooms[0].id}&title=开播啦&content=快来看球`,
      run: (fields) =>
        push.send(fields.text('pushId', ''), {
          type: fields.text('type'),
          id: fields.text('id', ''),
          userId: fields.text('userId', ''),
          title: fields.text('title', ''),
          content: fields.text('content', ''),
        }),
    },
    {
      path: 'freeze',
      about: 'Freezes an account: its requests answer 423 until frozen=false',
      example: 'userId=120001&frozen=true',
      run: (fields) => {
        // Requests and chats look at this mark on the member, so open chat connections can't write
        // from the next line on.
        member(fields).frozen = fields.truth('frozen', true);
      },
    },
    {
      path: 'balance',
      about: 'Sets what a member owns',
      example: 'userId=120001&gold=100&silver=100',
      run: (fields) => {
        const { purse } = member(fields);
        // The default is what the member already has: with only gold=100, silver is set to its
        // present amount.
        purse.correct('gold', fields.int('gold', purse.gold), unixNow());
        purse.correct('silver', fields.int('silver', purse.silver), unixNow());
      },
    },
    {
      path: 'payments',
      about: 'Lets the service hear of payments so much later (ms)',
      example: 'confirmAfter=3000',
      run: (fields) => {
        world.orders.confirmAfter = fields.int('confirmAfter');
      },
    },
    {
      path: 'room',
      about: 'Makes something happen in a room: live, end, ban, unban, pause, mute, unmute',
      example: `roomId=${world.rooms[0].id}&event=end`,
      // Goes straight to the chat service and not through the studio, so a pause made here starts
      // no timer that would end the broadcast.
      run: (fields) => rooms.happen(room(fields), fields.text('event')),
    },
    {
      path: 'application',
      about: 'Decides on an application to become an anchor',
      example: 'userId=120001&approved=true&reason=证件照不清晰',
      run: (fields) => {
        const applicant = member(fields);
        const isApproved = fields.truth('approved', true);
        world.decideApplication(applicant, isApproved, fields.text('reason', '证件照不清晰'), unixNow());
      },
    },
    {
      path: 'room/user',
      about: 'Mutes a user in a room, or ends it with muted=false',
      example: `roomId=${world.rooms[0].id}&userId=120001&muted=true`,
      // Either way both the room and the member must be found before anything changes.
      run: (fields) =>
        fields.truth('muted', true)
          ? rooms.mute(room(fields), member(fields))
          : rooms.unmute(room(fields), member(fields)),
    },
    {
      path: 'room/prophesy',
      about: 'Opens a prediction, closes staking on the newest, or gives its result (1, 2, 3: void)',
      example: `roomId=${world.rooms[0].id}&do=open&seconds=60&answer=1`,
      // Only "finish" uses the answer and only "open" the seconds, so the defaults do no harm to
      // the other actions.
      run: (fields) =>
        rooms.predictions.happen(
          room(fields),
          fields.text('do'),
          fields.int('answer', 1),
          fields.int('seconds', 300),
        ),
    },
    {
      path: 'room/flood',
      about: 'Sends numbered chat lines at a steady rate',
      example: `roomId=${world.rooms[0].id}&perSecond=1000&seconds=8`,
      // The answer gives the number of lines, perSecond × seconds, and comes before they are all
      // sent: 500 with the defaults.
      run: (fields) => rooms.flood(room(fields), fields.int('perSecond', 100), fields.int('seconds', 5)),
    },
    {
      path: 'room/drop',
      about:
        'Cuts the chat connections of a room, or of one userId in it; silent=true leaves them open but dumb',
      example: `roomId=${world.rooms[0].id}&silent=false`,
      // Connections made silent are still counted by the switch "state", as their sockets stay
      // open.
      run: (fields) => rooms.drop(room(fields), fields.truth('silent', false), fields.text('userId', '')),
    },
    {
      path: 'crowd',
      about: 'Lets the simulated viewers of all rooms talk and friends answer, or not',
      example: 'talks=false',
      run: (fields) => {
        // One value for two services. In the rooms it also stops predictions from opening and
        // finishing by themselves.
        rooms.crowdTalks = messages.membersAnswer = fields.truth('talks');
      },
    },
    {
      path: 'message',
      about: 'Sends private messages from one member to another, or to a group by roomId',
      example: 'from=110001&userId=120001&body=在吗&count=1',
      run: (fields) => {
        const from = world.members.get(fields.text('from'));
        // Worked out once, before the loop, so all the messages go to the same target.
        const to = messages.target(from, fields);
        const count = fields.int('count', 1);
        for (let i = 1; i <= count; i++) {
          // Only the first # becomes the number: "hello #" with count=3 is sent as "hello 1",
          // "hello 2" and "hello 3".
          const body = fields.text('body').replace('#', String(i));
          messages.post(from, to, fields.int('type', 1), body, unixNow());
        }
      },
    },
    {
      path: 'message/notice',
      about:
        'Sends a notice: 100 follower, 101 recharge, 102 prediction, 103 system, 104 broadcast, 400 to 405 tasks; ' +
        'with a roomId, the group events 200 to 212. Without a body it gets a fitting one',
      example: 'userId=120001&type=101',
      run: (fields) => sendNotice(services, member(fields), fields),
    },
    {
      path: 'message/drop',
      about: "Cuts a member's private-message connections",
      example: 'userId=120001',
      run: (fields) => messages.drop(member(fields)),
    },
    {
      path: 'review',
      about: 'Approves a short video, rejects it, or takes it down; without an id the newest that waits',
      example: 'do=approve&id=&reason=画面模糊，请重新拍摄',
      run: (fields) => {
        const id = fields.text('id', '');
        // An id finds a video whatever has been decided on it before, so one already approved can
        // be taken down. Without an id only those with `verify` 0 come into question.
        const story = world.stories.find((each) => (id ? each.id === id : each.verify === 0));
        if (!story) throw new Refusal('no such video');
        review(story, fields.text('do', 'approve'), fields.text('reason', ''));
        return { id: story.id, title: story.title };
      },
    },
    {
      path: 'streams/restart',
      about: 'Restarts the media server: streams break off and come back',
      example: '',
      // A backend may run without streams. Then nothing happens, and the answer is the same.
      run: () => streams?.restart(),
    },
    {
      path: 'match',
      about:
        'Something happens in a running match: goal, penalty, corner, yellow, red, two, three. Without id in the first',
      example: 'ballType=2&kind=goal&side=home',
      run: (fields) => matchEvent(world, fields),
    },
    {
      path: 'matches',
      about: 'Fills the lists with this many more matches in play; 0 takes them away again',
      example: 'ballType=2&count=300',
      // At most 2000, whatever is asked for: count=5000 adds no more than that.
      run: (fields) => world.crowdMatches(sportOf(fields), Math.min(fields.int('count'), 2000), unixNow()),
    },
    {
      path: 'article',
      about: 'Gives an article another text, as HTML',
      example: `id=${world.articles[0].id}&content=<p>短讯</p>`,
      run: (fields) => {
        const article = world.articles.find(({ id }) => id === fields.text('id'));
        if (!article) throw new Refusal('no such article');
        // Changes the article in the world itself, so whoever asks for it next gets the new text.
        article.content = fields.text('content');
      },
    },
    {
      path: 'tv',
      about: 'Switches the simulated TV off or on; /vendor/tv shows its screen',
      example: 'on=false',
      run: (fields) => tv.turn(fields.truth('on', true)),
    },
    {
      path: 'state',
      about: 'Tells connections, by room',
      example: '',
      // Rooms that nobody has open are absent from the answer, not listed with 0.
      run: () => ({ rooms: rooms.connections(), phones: push.phones }),
    },
  ];

  // Fastify keeps the hooks of a registered scope to that scope, so the check below holds for the
  // switches and leaves the other routes as they are.
  server.register(async (scope) => {
    // Runs before a request's body is read, and must be added within this scope to cover the page
    // as well as each switch.
    scope.addHook('onRequest', refuseStrangers);
    scope.get('/switch', (_request, reply) => reply.type('text/html; charset=utf-8').send(switchPage(list)));
    for (const { path, run } of list) {
      scope.route({
        method: ['GET', 'POST'],
        url: `/switch/${path}`,
        // Fields may come in the query or the body. Only null and undefined give way to `{ done:
        // true }`; a result such as 0 or false would be answered as it is.
        handler: async (request) => (await run(new Fields(request.query, request.body))) ?? { done: true },
      });
    }
  });
}

/**
 * All but the number of basketball means football, also a number that no sport has.
 */
const sportOf = (fields: Fields) =>
  fields.int('ballType', ballTypes.football) === ballTypes.basketball ? 'basketball' : 'football';

/** What each adds to the score. */
const matchEvents = { goal: 1, penalty: 1, corner: 0, yellow: 0, red: 0, two: 2, three: 3 };
/**
 * Asks for the object's own keys, as `in` would also find inherited names such as "toString",
 * which have no score.
 */
const isMatchEvent = (kind: string): kind is keyof typeof matchEvents => Object.hasOwn(matchEvents, kind);

function matchEvent(world: World, fields: Fields) {
  // One moment for the whole call, so that the match can't end between the check and the event.
  const now = unixNow();
  const sport = sportOf(fields);
  const kind = fields.text('kind', sport === 'football' ? 'goal' : 'two');
  // With an id, `ballType` no longer chooses the match, only the event that is the default.
  const match = fields.has('id')
    ? world.match(fields.int('id'))
    : world.matches.find((each) => each.sport === sport && phaseOf(each, now) === 'running');
  // A match found by its id may not have begun or may be over, so the phase is checked here for
  // both ways of finding it.
  if (!match || phaseOf(match, now) !== 'running') throw new Refusal('no such match in play');
  if (!isMatchEvent(kind)) throw new Refusal('no such event');
  // Any side but "away" means home. The last value is what the score grows by: "three" adds 3, and
  // "corner" adds 0.
  letHappen(match, now, fields.text('side', 'home') === 'away' ? 'away' : 'home', kind, matchEvents[kind]);
  // Answers with the match as the lists show it, after the event.
  return new MatchAnswers(world, null).listed(match);
}
