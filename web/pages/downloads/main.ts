/*
 * Starts the public downloads page with DownloadsPage as its content.
 */
import { startPublicPage } from '#shell/start-public-page.tsx';
import { DownloadsPage } from './downloads-page.tsx';

startPublicPage(DownloadsPage);
