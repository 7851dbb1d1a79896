import { LazyView } from '#shell/portal/lazy-view.tsx';
import { startPublicPage } from '#shell/start-public-page.tsx';
import { addressQuery } from './visitor-page.tsx';

const isRental = addressQuery.get('mode') === 'rental';
const view = isRental ? () => import('./rental-page.tsx') : () => import('./clearing-tracker.tsx');

startPublicPage(() => <LazyView load={view} />);
