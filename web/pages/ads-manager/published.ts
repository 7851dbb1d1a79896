/*
 * Gathers the ads manager's functions for changing section, client and starting an ad.
 */
import { runPageAction } from '#core/page-navigation.ts';

export { showSection as AdsGo } from '#core/page-navigation.ts';
export { setActiveClient } from './frame/client-bar.tsx';

export const AdsNewAd = () => runPageAction('AdsNewAd');
