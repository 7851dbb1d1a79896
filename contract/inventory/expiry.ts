import { calendarDay, daysBetween, today } from '../calendar-day.ts';

export const EXPIRY_SOON_DAYS = 30;

export type ExpiryState = 'ok' | 'expiring_soon' | 'expired';

/** Stock that expires today may still be sold today. */
export function expiryState(
  item: { tracksExpiry?: boolean; expiryDate?: string },
  day = today(),
): ExpiryState | undefined {
  const expiryDay = item.tracksExpiry ? calendarDay(item.expiryDate) : '';
  if (!expiryDay) return undefined;
  const daysLeft = daysBetween(day, expiryDay);
  if (daysLeft < 0) return 'expired';
  return daysLeft <= EXPIRY_SOON_DAYS ? 'expiring_soon' : 'ok';
}

export interface ExpiryAlerts {
  alerts: { itemId: string; itemName: string; expiryDate?: string; quantityOnHand: number; state: ExpiryState }[];
  expiredCount: number;
  expiringSoonCount: number;
  /** At cost, in shillings. */
  expiredValue: number;
}
