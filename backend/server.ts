// Puts the simulated backend together.
import fastifyCompress from '@fastify/compress';
import fastifyMultipart from '@fastify/multipart';
import fastifyWebsocket from '@fastify/websocket';
import fastify from 'fastify';
import { limitTimes } from '../host/time_limits';
import { Api, Refusal, type Services } from './api';
import { broadcastingRoutes } from './api/broadcasting';
import { chatFileRoutes } from './api/chat_files';
import { commentRoutes } from './api/comments';
import { configRoutes } from './api/config';
import { fileRoutes } from './api/files';
import { groupRoutes } from './api/groups';
import { liveRoutes } from './api/live';
import { matchDataRoutes } from './api/match_data';
import { matchRoutes } from './api/matches';
import { moneyRoutes } from './api/money';
import { newsRoutes } from './api/news';
import { relationRoutes } from './api/relations';
import { searchRoutes } from './api/search';
import { storyRoutes } from './api/stories';
import { shopRoutes } from './api/shop';
import { taskRoutes } from './api/tasks';
import { userRoutes } from './api/user';
import { agentRoutes } from './api/agents';
import { historyRoutes } from './api/histories';
import { publishingRoutes } from './api/publishing';
import { recordRoutes } from './api/records';
import { settings } from './settings';
import { acceptAnyProtocol } from './sockets/frames';
import { MessageService } from './sockets/message';
import { remindOf } from './sockets/notices';
import { RoomChat } from './sockets/room';
import type { Streams } from './streams';
import { Studio } from './studio';
import { switchRoutes } from './switch_routes';
import { Switches } from './switches';
import { PushService } from './vendor/push';
import { sharingRoutes } from './vendor/sharing';
import { Tv } from './vendor/tv';
import { Wechat } from './vendor/wechat';
import { webRoutes } from './vendor/web';
import { World } from './world/world';

/**
 * Builds one Fastify server around one simulated world and returns it, not yet listening, together
 * with its services. The world, the switches and the chats are made first, because the services
 * share them; the callbacks that lead back into the services are set once these exist. Error
 * handling, the JSON parser and the plugins come before the route families, which reach the server
 * and the services through one Api. Closing runs the other way: the services end their own work
 * before the server goes down.
 */
const families = [
  broadcastingRoutes,
  configRoutes,
  fileRoutes,
  chatFileRoutes,
  commentRoutes,
  groupRoutes,
  newsRoutes,
  storyRoutes,
  publishingRoutes,
  liveRoutes,
  matchDataRoutes,
  matchRoutes,
  moneyRoutes,
  relationRoutes,
  searchRoutes,
  userRoutes,
  taskRoutes,
  shopRoutes,
  recordRoutes,
  historyRoutes,
  agentRoutes,
];

/** Chats are made of short texts; files are uploaded. */
const LONGEST_FRAME = 256 * 1024;

export async function createBackend(streams?: Streams) {
  const server = fastify({
    forceCloseConnections: true,
    // Of addresses that can't be read no hook hears, and after a handshake nothing else ends the connection.
    frameworkErrors: ({ statusCode = 500, message }, { socket }, { raw: response }) => {
      // This writes to the raw response. The socket is given up only after the response has ended,
      // and destroySoon lets buffered bytes go out first, so the client still gets the JSON
      // message.
      response.writeHead(statusCode, { connection: 'close' });
      response.end(JSON.stringify({ message }), () => socket.destroySoon());
    },
  });
  limitTimes(server);
  const world = new World(settings.seed);
  // Made before the rooms and the message service, since both are given its liberties.
  const switches = new Switches(streams?.liberties);
  const rooms = new RoomChat(world, switches.liberties);
  const services: Services = {
    world,
    streams,
    rooms,
    studio: new Studio(world, rooms),
    messages: new MessageService(world, switches.liberties),
    switches,
    push: new PushService(),
    wechat: new Wechat(),
    tv: new Tv(),
  };
  // Set only now because the callback needs the finished services. It uses hint, so a member
  // without a connected phone never hears of the notice.
  world.tasks.tell = (member, notice) => services.messages.hint(member, notice);
  rooms.tellBegun = (room) => remindOf(services, room);

  streams?.tell((name, isOn) => services.studio.hear(name, isOn));

  server.setErrorHandler((error, request, reply) => {
    // A Refusal brings its own status, other errors keep a statusCode they carry, and whatever has
    // none becomes 500.
    const status =
      error instanceof Refusal ? error.status : ((error as { statusCode?: number }).statusCode ?? 500);
    // Refusals are answers meant for the client, so they stay out of the log even with a status of
    // 500 or more.
    if (status >= 500 && !(error instanceof Refusal))
      console.error(`${request.method} ${request.url}:`, error);
    return reply.code(status).send({ message: error instanceof Error ? error.message : '' });
  });
  // Clients name JSON as the type of bodies that they leave out.
  server.removeContentTypeParser('application/json');
  // An empty body becomes undefined, where Fastify's own parser would answer with an error. Text
  // that isn't JSON becomes a Refusal and so goes through the error handler above.
  server.addContentTypeParser('application/json', { parseAs: 'string' }, (_request, body, done) => {
    try {
      done(null, body === '' ? undefined : JSON.parse(body.toString()));
    } catch {
      done(new Refusal('参数错误！'));
    }
  });
  await server.register(fastifyCompress, { encodings: ['gzip'] });
  await server.register(fastifyMultipart);
  await server.register(fastifyWebsocket, {
    // One frame after another would keep everybody else waiting for as long as a client has some to send.
    options: { maxPayload: LONGEST_FRAME, allowSynchronousEvents: false },
  });

  // It has to run before the plugin's own upgrade listener, which would otherwise see the protocol
  // first. A token such as "a=b" fails the word pattern because of "=", so it is moved to another
  // header, where whatFor finds it.
  server.server.prependListener('upgrade', acceptAnyProtocol);

  const api = new Api(server, services);
  // One after another, so the families are registered in the order of the list.
  for (const routes of families) await routes(api);
  // Sockets can only be served by what is registered after the plugin.
  await server.register(async (scope) => {
    services.rooms.routes(scope);
    services.messages.routes(scope);
  });
  services.push.routes(server);
  services.wechat.routes(server, world);
  services.tv.routes(server);
  sharingRoutes(server);
  webRoutes(server, world);
  switchRoutes(server, services);

  // Runs before the server itself closes. The message service, for one, still has timers for
  // pending answers and open sockets to end.
  server.addHook('preClose', async () => {
    services.rooms.close();
    services.messages.close();
    services.push.close();
    services.tv.close();
  });
  return { server, services };
}
