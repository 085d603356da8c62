// Every shared screen part in its states, for developers: `npm run dev`, then /gallery/ (or /gallery/#tabs
// for one part). A file under entries/ with an `Exhibit` as its default export appears here by itself.
import { createRoot } from 'react-dom/client';
import { ask } from '../http/ask';
import { ServiceUrl } from '../http/service_url';
import { signedIn } from '../http/signed_in';
import { storeConfig } from '../pages/splash_page';
import { listenForBack } from '../routers/back_button';
import { CustomRoute, pageStack } from '../routers/page_stack';
import { PageStackView } from '../routers/page_stack_view';
import { SpUtil } from '../platform/sp_util';
import { ExhibitPage, GalleryPage, exhibits } from './gallery_page';
import '../theme/theme.css';

const root = document.getElementById('app');
if (!root) throw new Error('The page has no place for the gallery');
await SpUtil.getInstance();
signedIn.reload();
// Tells where the backend's pictures are.
await ask.get(ServiceUrl.GET_CONFIG, {}, storeConfig);
pageStack.push({ ...CustomRoute(GalleryPage, {}), transition: 'none', isPublic: true });
const asked = exhibits.find(({ name }) => name === location.hash.slice(1));
if (asked) pageStack.push({ ...CustomRoute(ExhibitPage, asked), transition: 'none' });
listenForBack();
createRoot(root).render(<PageStackView />);
