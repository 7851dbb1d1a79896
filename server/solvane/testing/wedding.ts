import type { EventSummary, FamilyEvent } from '#contract/solvane/event.ts';
import type { Guest } from '#contract/solvane/guest.ts';
import type { Committee } from '#contract/solvane/organisers.ts';
import type { Payment } from '#contract/solvane/payment.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export const EVENTS = '/api/solvane/events';

/** A new event, with the usual ways to fill and read it. */
export async function planWedding({ api }: SignedIn, title = 'Harusi ya Juma') {
  const { event } = await api.post<{ event: FamilyEvent }>(EVENTS, { title });
  const path = `${EVENTS}/${event.id}`;
  return {
    event,
    path,
    read: () => api.get<{ event: FamilyEvent; summary: EventSummary }>(path),
    guests: async () => (await api.get<{ guests: Guest[] }>(`${path}/guests`)).guests,
    invite: async (guest: Omit<Guest, 'id'>) => (await api.post<{ guest: Guest }>(`${path}/guests`, guest)).guest,
    pay: async (guest: Guest, amountTzs: number, more: object = {}) =>
      (await api.post<{ payment: Payment }>(`${path}/payments`, { guestId: guest.id, amountTzs, ...more })).payment,
    async formCommittee(...phones: string[]) {
      const { committee } = await api.post<{ committee: Committee }>(`${path}/committees`, {
        name: 'Chakula',
        kind: 'kamati',
      });
      for (const phone of phones)
        await api.post(`${path}/committees/${committee.id}/members`, { fullName: 'Mjumbe', phone });
      return committee;
    },
  };
}
