import { language } from '#core/language.ts';
import { getActiveBranchId, getActiveWarehouseId } from '../active-location.ts';
import { token } from '../session-store.ts';

function generateCsrf(): string {
  return Array.from(crypto.getRandomValues(new Uint8Array(24)), (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** One for each page load. */
export const csrfToken = generateCsrf();

function nonEmpty(headers: Record<string, string>): Record<string, string> {
  return Object.fromEntries(Object.entries(headers).filter(([, value]) => value));
}

/** Every request carries the branch. For the shop too, make the page's data with `createModuleData({ headers: locationHeaders })`. */
export function locationHeaders(): Record<string, string> {
  return nonEmpty({ 'X-Active-Branch': getActiveBranchId(), 'X-Active-Warehouse': getActiveWarehouseId() });
}

export function getHeaders(): Record<string, string> {
  return nonEmpty({
    'Content-Type': 'application/json',
    Authorization: token.value && `Bearer ${token.value}`,
    'x-csrf-token': csrfToken,
    'Accept-Language': language.peek(),
    ...locationHeaders(),
  });
}
