import { language } from '#core/language.ts';
import { chosenBranchId, getActiveBranchId, getActiveWarehouseId } from '../active-location.ts';
import { token } from '../session-store.ts';

function generateCsrf(): string {
  return Array.from(crypto.getRandomValues(new Uint8Array(24)), (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** One for each page load. */
export const csrfToken = generateCsrf();

function nonEmpty(headers: Record<string, string>): Record<string, string> {
  return Object.fromEntries(Object.entries(headers).filter(([, value]) => value));
}

export function locationHeaders(): Record<string, string> {
  return nonEmpty({ 'X-Active-Branch': getActiveBranchId(), 'X-Active-Warehouse': getActiveWarehouseId() });
}

/**
 * What a chosen shop adds to a request: itself and its branch. The list of shops is read as if none were chosen, so that
 * the others stay on offer.
 */
export function shopHeaders(path: string): Record<string, string> {
  if (!getActiveWarehouseId() || path.startsWith('/tenants/branches')) return {};
  return path.startsWith('/tenants/warehouses') ? { 'X-Active-Branch': chosenBranchId() } : locationHeaders();
}

/** For a write whose goods move at a place of their own, whichever shop is chosen. */
export function headersAt({ branchId, warehouseId }: { branchId?: string; warehouseId?: string }) {
  return branchId ? { 'X-Active-Branch': branchId, 'X-Active-Warehouse': warehouseId ?? '' } : undefined;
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
