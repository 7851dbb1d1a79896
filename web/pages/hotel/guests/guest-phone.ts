import { computed } from '@preact/signals';
import { formatPhone } from '#contract/phone-number.ts';
import { may } from '../frame/access.ts';
import { guests } from '../hotel-data.ts';

const phones = computed(() => new Map(guests.data?.map(({ guestId, phone }) => [guestId, phone])));

/** Tells namesakes apart. A server that leaves the phone out of its rows has it in the list of guests. */
export function phoneOf({ guestId, guestPhone }: { guestId: string; guestPhone?: string | undefined }): string {
  return formatPhone(guestPhone ?? (may('guests.read') ? phones.value.get(guestId) : ''));
}
