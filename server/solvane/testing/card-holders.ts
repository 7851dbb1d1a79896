import type { Card } from '#contract/solvane/card.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { planWedding } from './wedding.ts';

/** A wedding whose three guests hold a double card, a single card and none. */
export async function planCardHolders(company: SignedIn, eventDate = '2099-06-20') {
  const { api } = company;
  const wedding = await planWedding(company);
  await api.put(wedding.path, { title: wedding.event.title, eventDate });
  await api.put(wedding.path, { settings: { cardSingleFromTzs: 30_000, cardDoubleFromTzs: 70_000 } });
  for (const [place, [fullName, paid]] of Object.entries({
    Asha: 70_000,
    Baraka: 30_000,
    Chausiku: 20_000,
  }).entries()) {
    await wedding.pay(await wedding.invite({ fullName, phone: `075400000${place + 1}` }), paid);
  }
  const [double, single] = (await api.get<{ cards: [Card, Card] }>(`${wedding.path}/cards`)).cards;
  return { ...wedding, double, single };
}

export function admission({ cardNumber }: Card, clientId: string) {
  return { cardNumber, clientId, persons: 1, method: 'manual', scannedAt: '2099-06-20T15:00:00.000Z' };
}
