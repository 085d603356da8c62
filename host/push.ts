// Brings notices to phones: an event stream for an open app, the browser's push service for a closed one.
import { timingSafeEqual, createHash } from 'node:crypto';
import https from 'node:https';
import type { FastifyInstance } from 'fastify';
import { type PushSubscription, type RequestDetails, generateRequestDetails } from 'web-push';
import type { PushNotice } from '../app/platform/push_notice';
import { forward } from './forward';
import { isInside, lookupPublic } from './public_address';
import { sandboxed } from './sandbox';
import type { Settings } from './settings';

const PATIENCE = 10_000;

type Delivery = PushNotice & { pushId: string };

const text = { type: 'string' };
const schema = {
  body: {
    type: 'object',
    required: ['pushId', 'type'],
    additionalProperties: false,
    properties: { pushId: text, type: text, id: text, userId: text, title: text, content: text },
  },
};

export async function pushRoutes(host: FastifyInstance, settings: Settings) {
  if (settings.pushFeedUrl) {
    const feed = new URL(settings.pushFeedUrl);
    host.get('/push/events', (request, reply) => {
      const { search } = new URL(request.url, 'http://host');
      return forward(request, reply, feed.origin, feed.pathname.slice(1) + search, {
        isStream: true,
        responseHeaders: sandboxed,
      });
    });
  }

  const { publicKey, privateKey, contact } = settings.webPush;
  if (!publicKey || !privateKey || !settings.pushDeliverKey) return;
  const vapidDetails = { publicKey, privateKey, subject: contact };

  host.post<{ Body: Delivery }>('/push/deliver', { schema }, async (request, reply) => {
    if (!sameText(request.headers.authorization ?? '', settings.pushDeliverKey))
      return reply.code(401).send();
    const { pushId, ...notice } = request.body;
    const subscription = readSubscription(pushId);
    if (!subscription)
      return reply.code(400).send({ message: 'This phone takes notices only while the app is open' });
    try {
      const options = { vapidDetails, TTL: 24 * 3600 };
      const status = await statusOf(generateRequestDetails(subscription, JSON.stringify(notice), options));
      if (status >= 200 && status < 300) return { delivered: true };
      // 404 and 410 tell the backend that the phone has ended its subscription.
      if (status === 404 || status === 410) return reply.code(410).send({ message: 'Not delivered' });
    } catch (fault) {
      request.log.warn(fault);
    }
    return reply.code(502).send({ message: 'Not delivered' });
  });
}

/** Phones name the service themselves: what it answers beyond the status isn't read. */
function statusOf({ endpoint, method, headers, body }: RequestDetails): Promise<number> {
  return new Promise((resolve, reject) => {
    const signal = AbortSignal.timeout(PATIENCE);
    const request = https.request(endpoint, { method, headers, lookup: lookupPublic, agent: false, signal });
    request.on('response', (answer) => {
      answer.destroy();
      resolve(answer.statusCode ?? 0);
    });
    request.on('error', reject);
    request.end(body);
  });
}

/** A phone's push id is its subscription in base64url, or a random id where notices aren't allowed. */
function readSubscription(pushId: string): PushSubscription | undefined {
  try {
    const value = JSON.parse(Buffer.from(pushId, 'base64url').toString());
    const { endpoint, keys } = value;
    const address = new URL(endpoint);
    if (address.protocol !== 'https:' || isInside(address)) return undefined;
    return { endpoint, keys: { p256dh: String(keys.p256dh), auth: String(keys.auth) } };
  } catch {
    return undefined;
  }
}

function sameText(a: string, b: string) {
  const digest = (value: string) => createHash('sha256').update(value).digest();
  return timingSafeEqual(digest(a), digest(b));
}
