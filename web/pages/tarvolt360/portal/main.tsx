/*
 * Opens the rental page for `mode=rental` and the clearing tracker otherwise, importing only the
 * module that is chosen.
 */
import { LazyView } from '#shell/portal/lazy-view.tsx';
import { startPublicPage } from '#shell/start-public-page.tsx';

const isRental = new URLSearchParams(location.search).get('mode') === 'rental';
const view = isRental ? () => import('./rental-page.tsx') : () => import('./clearing-tracker.tsx');

startPublicPage(() => <LazyView load={view} />);
