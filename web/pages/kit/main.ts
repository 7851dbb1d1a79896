/*
 * Hands KitPage to the public page shell with `asMember` switched on.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { KitPage } from './kit-page.tsx';

startPublicPage(KitPage, { asMember: true });
