import { contactKey } from './party-books.ts';

/** A customer, or a law firm's client, whose portal the firm may close. */
type Reached = Partial<Record<'phone' | 'contactPhone' | 'email' | 'contactEmail', string | null | undefined>> & {
  portalEnabled?: boolean | undefined;
};

/** Whom a link to the customer portal is for: whoever is reached there on the day it is made. */
export const addresseeOf = ({ phone, contactPhone, email, contactEmail, portalEnabled }: Reached): string =>
  [contactKey(phone || contactPhone || ''), contactKey(email || contactEmail || ''), portalEnabled ? 'open' : ''].join(
    '|',
  );

/** A link ends with the phone number or e-mail that it was made for, and with the portal. What is added later ends none. */
export function isStillFor(addressee: string, record: Reached): boolean {
  const present = addresseeOf(record).split('|');
  return addressee.split('|').every((known, place) => !known || known === present[place]);
}
