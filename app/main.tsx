// The app's entry: the page stack, with the launch picture on it.
import './first_picture';
import './platform/opening_notice';
import { createRoot } from 'react-dom/client';
import './platform/code_files';
import { removeLeftCaret } from './platform/left_caret';
import { handOnLostTouches } from './platform/lost_touches';
import { listenForBack } from './routers/back_button';
import { refuseLateTaps } from './routers/late_taps';
import { PageStackView } from './routers/page_stack_view';
import { CustomRoute, pageStack } from './routers/page_stack';
import { SplashPage } from './pages/splash_page';
import { watchOwnPictures } from './widget/pictures/own_pictures';
import { listenToLaptop } from './widget/bars/laptop';
import { keepSwitchesCalm, pressKeysOnce } from './widget/buttons/taps';
import './theme/theme.css';

const root = document.getElementById('app');
if (!root) throw new Error('The page has no place for the app');

pageStack.push({ ...CustomRoute(SplashPage, {}), transition: 'none', isPublic: true });
removeLeftCaret();
refuseLateTaps();
listenForBack();
watchOwnPictures();
keepSwitchesCalm();
pressKeysOnce();
handOnLostTouches();
listenToLaptop();
createRoot(root).render(<PageStackView />);
