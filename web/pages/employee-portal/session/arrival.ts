import { ownToken } from '#features/hr/self-service/portal-data.ts';
import { createPortalSession } from '#shell/portal/portal-session.ts';

const arrivalQuery = new URLSearchParams(location.search);

/** The portal is framed by another page, which has its own way back to the apps. */
export const isEmbedded = arrivalQuery.get('embed') === '1';
if (isEmbedded) document.documentElement.dataset.epEmbed = '1';

export const viewAs = createPortalSession({ key: 'vexla-ep-view-as', keptFor: 'tab', handOver: 'viewAs' });
if (arrivalQuery.has('viewAs')) history.replaceState(null, '', location.pathname);

/** When set, every request of this tab carries it in place of the signed-in session. */
export const viewAsToken = viewAs.token.peek();
ownToken.value = viewAsToken;
