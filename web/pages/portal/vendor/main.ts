/*
 * Starts the supplier page and exposes its tab switch globally.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { switchToSubmitTab, VendorPage } from './vendor-page.tsx';

// Module exports are not global, so code outside the modules needs this to reach the switch.
Object.assign(globalThis, { switchToSubmitTab });
startPublicPage(VendorPage);
