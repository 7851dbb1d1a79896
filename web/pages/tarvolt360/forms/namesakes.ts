import { textIn } from '#contract/fleet/record-types.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { askSamePerson } from '#features/namesakes/ask-same-person.ts';
import { fleetData, listOf } from '../register/records.ts';
import type { FormValues } from './form-spec.ts';

const plain = (text: string) => text.replaceAll(/[\s-]/g, '').toLowerCase();

const IDENTITY = ['licenceNumber', 'nationalId', 'phone'] as const;

/** A new driver as they are to be saved, or what is still missing to tell them from somebody else. */
export async function newDriver(values: FormValues): Promise<FormValues | string> {
  const drivers = await listOf('driver').load();
  if (!drivers.ok) return failureText(drivers);
  const name = textIn(values, 'fullName');
  const known = drivers.data.find(({ fullName }) => plain(fullName) === plain(name));
  if (!known) return values;
  const isSame = (field: (typeof IDENTITY)[number]) =>
    field === 'phone'
      ? normalizePhone(known.phone) === normalizePhone(textIn(values, field))
      : plain(textIn(known, field)) === plain(textIn(values, field));
  const isSurelySame = IDENTITY.every(isSame) && IDENTITY.some((field) => textIn(known, field));
  if (isSurelySame || (await askSamePerson(known.fullName, known.phone, known.licenceNumber))) {
    const kept = IDENTITY.filter((field) => textIn(known, field)).map((field) => [field, known[field]]);
    return { ...values, ...Object.fromEntries(kept) };
  }
  return lang(
    'Add something to the name that tells them apart, such as a nickname or the company.',
    'Ongeza neno kwenye jina litakalowatofautisha, kama jina la utani au kampuni.',
  );
}

/** The buyer of a new sale, as a customer who exists or under a name that tells them apart, or what that still needs. */
export async function newBuyer(values: FormValues): Promise<FormValues | string> {
  const [name, phone] = [textIn(values, 'customerName').trim(), textIn(values, 'customerPhone').trim()];
  if (textIn(values, 'customerId') || !name) return {};
  const found = await fleetData.call('GET /tarvolt360/crm/customers', { query: { q: name } });
  if (!found.ok) return failureText(found);
  const ownName = `${name} (${phone})`;
  const namesakes = (found.data.customers ?? []).filter((known) =>
    [name, ownName].map(plain).includes(plain(known.name)),
  );
  const same = namesakes.find((known) => phone && normalizePhone(known.phone) === normalizePhone(phone));
  if (same) return { customerId: same.id, crmCustomerName: same.name };
  for (const known of namesakes)
    if (await askSamePerson(known.name, known.phone)) return { customerId: known.id, crmCustomerName: known.name };
  if (namesakes.length === 0) return {};
  if (phone) return { customerName: ownName };
  return lang('Enter the phone number, which tells the two apart.', 'Weka namba ya simu, ambayo inawatofautisha.');
}

/** Whom a new booking is for. A phone number other than that of the known customer of this name may be another person's. */
export async function newHirer(values: FormValues): Promise<FormValues | string> {
  const [customerName, customerPhone] = [textIn(values, 'customerName'), textIn(values, 'phone').trim()];
  if (!customerPhone) return values;
  const hirer = await newBuyer({ customerName, customerPhone });
  if (typeof hirer === 'string') return hirer;
  const { customerId = '', crmCustomerName, customerName: ownName } = hirer;
  return { ...values, customerId, customerName: crmCustomerName ?? ownName ?? customerName };
}
