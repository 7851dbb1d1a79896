/*
 * Starts the programme terms as a public page, without consulting the session.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { Terms } from './terms.tsx';

startPublicPage(Terms);
