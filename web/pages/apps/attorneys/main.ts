/*
 * Starts the public page with the landing component as content.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { LandingPage } from './landing-page.tsx';

startPublicPage(LandingPage);
