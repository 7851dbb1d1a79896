const VIEW_AS_KEY = 'vexla-ep-view-as';

const arrivalQuery = new URLSearchParams(location.search);

/** The portal is framed by another page, which has its own way back to the apps. */
export const isEmbedded = arrivalQuery.get('embed') === '1';
if (isEmbedded) document.documentElement.dataset.epEmbed = '1';

/** A token in the address moves into this tab's own storage, and out of the address bar and the history. */
function takeViewAsToken(): string | null {
  const handedOver = arrivalQuery.get('viewAs');
  if (handedOver !== null) history.replaceState(null, '', location.pathname);
  try {
    if (handedOver) sessionStorage.setItem(VIEW_AS_KEY, handedOver);
    return sessionStorage.getItem(VIEW_AS_KEY);
  } catch {
    return handedOver;
  }
}

/** When set, every request of this tab carries it in place of the signed-in session. */
export const viewAsToken = takeViewAsToken();

export function forgetViewAsToken(): void {
  try {
    sessionStorage.removeItem(VIEW_AS_KEY);
  } catch {
    // Where storage is blocked, the token was never kept.
  }
}
