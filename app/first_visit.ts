// Stands in the page itself and runs while the app's scripts are still on their way: at the first visit it asks what
// the home tab's largest picture waits for. `transport.ts` takes the answers over; the picture is fetched as soon as
// the scripts have come, while they begin to work. If they or the styles don't come, the page is loaded again.
import type { ServiceUrl } from './http/service_url';
import { device } from './platform/device';
import { HOST_ANSWER, network } from './platform/network';
import { preferences } from './platform/preferences';
import { reachPicture } from './platform/relay';

const PATIENCE = 15_000;
const CONFIG: typeof ServiceUrl.GET_CONFIG = '/api/config';
const BANNERS: `${typeof ServiceUrl.GET_RECOMMEND_LIST}?type=cover` = '/api/recommend/list?type=cover';

declare global {
  var firstAnswers: Map<string, Promise<Response>> | undefined;
  /** Called by the app's scripts before anything else. */
  var fetchFirstPicture: (() => void) | undefined;
}

async function findBanner(): Promise<string> {
  const answers = [CONFIG, BANNERS].map((url) =>
    fetch(url, {
      headers: { Authorization: '', 'X-Client-Platform': device.platform },
      cache: 'no-store',
      signal: AbortSignal.timeout(PATIENCE),
    }),
  );
  globalThis.firstAnswers = new Map([
    [CONFIG, answers[0]],
    [BANNERS, answers[1]],
  ]);
  const [config, banners] = await Promise.all(answers.map(async (answer) => (await answer).clone().json()));
  return reachPicture(config.url.imgUrl, banners[0].cover);
}

// Later visits have the scripts at once, and perhaps a user.
if (preferences.get('configUrl') === null) {
  let banner = '';
  let isLineFree = false;
  const fetchFound = () => {
    if (!banner || !isLineFree) return;
    const image = new Image();
    image.fetchPriority = 'high';
    image.src = banner;
  };
  globalThis.fetchFirstPicture = () => {
    isLineFree = true;
    fetchFound();
  };
  findBanner().then(
    (found) => {
      banner = found;
      fetchFound();
    },
    // Whatever is missing, the app asks for it again.
    () => {},
  );
}

addEventListener(
  'error',
  ({ target }) => {
    // Once the app runs, nothing makes such elements.
    const isOurs = target instanceof HTMLScriptElement || target instanceof HTMLLinkElement;
    if (isOurs) void network.awaitReturn(HOST_ANSWER).then(() => location.reload());
  },
  true,
);
