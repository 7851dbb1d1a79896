/*
 * Starts the public claim page for payments, with showInSwahili as its step before showing.
 */
import { claimPage } from '#features/event-claims/claim-page.tsx';
import { showInSwahili } from '#features/event-claims/swahili-page.tsx';
import { startPublicPage } from '#shell/start-public-page.tsx';

startPublicPage(claimPage('payment'), { beforeShowing: showInSwahili });
