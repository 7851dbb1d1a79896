import { isOnEventsHost } from '#core/session/events-product.ts';
import { isSolvaneProductTenant } from '#core/session/landing/access.ts';

/** Events as a product of its own: in its shell, on its host, or for whoever has nothing else. */
export const isEventsProduct = (): boolean => isOnEventsHost() || isSolvaneProductTenant();
