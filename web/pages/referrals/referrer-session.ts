/*
 * Holds what the referral pages share: the session, the data client, the brand and the storage key
 * of the profile. The pages load separately, so they meet only through these stored keys.
 */
import { createModuleData } from '#core/requests/module-data.ts';
import { createPortalSession } from '#shell/portal/portal-session.ts';

export const PROFILE_KEY = 'vexla-referrer-profile';
export const BRAND = { name: 'Vexla Referrals', icon: '/icon.svg' };

export const session = createPortalSession({
  key: 'vexla-referrer-token',
  keptFor: 'device',
  handOver: '_admin_token',
});
export const referralData = createModuleData();
