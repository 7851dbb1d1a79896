/*
 * Checks, through whole requests, which language a caller is answered in: the link decides before
 * the `accept-language` header, and English is the fallback. Most tests compare a client that asks
 * for Swahili with one that does not, against the same test company. The later ones turn to texts
 * made from stored records, which are narrowed to the reader's language on the way out and must
 * not lose the other language on an edit.
 */
import { expect, test } from 'vitest';
import type { Customer } from '#contract/accounting/party.ts';
import { inBoth } from '#contract/both-languages.ts';
import { customers } from '../accounting/parties/party-books.ts';
import { testCompany, testVisitor } from './testing/test-company.ts';

const CUSTOMERS = '/api/accounting/customers';

// The first of the two languages in the header's text wins, and weights are not compared: `fr,
// en;q=0.8, sw;q=0.5` reaches `en` first. `sw-TZ` counts as `sw`, because the hyphen ends the
// word.
test.each([
  [undefined, 'GET /api/nowhere is not known here.'],
  ['fr, en;q=0.8, sw;q=0.5', 'GET /api/nowhere is not known here.'],
  ['sw-TZ, en;q=0.5', 'GET /api/nowhere haijulikani hapa.'],
])('a caller who reads %s is refused with "%s"', async (languages, message) => {
  const visitor = (await testVisitor()).withHeaders(languages ? { 'accept-language': languages } : {});
  expect(await (await visitor.send('GET', '/api/nowhere')).json()).toMatchObject({ error: 'unknown_path', message });
});

test('a page that a link opens speaks as the link says, whatever the browser prefers', async () => {
  const { api } = await testCompany();
  const swahili = api.withHeaders({ 'accept-language': 'sw' });
  // The link is made for a Swahili reader, then opened by another visitor whose browser asks for
  // English. The Swahili heading can therefore come only from the address.
  const { redirectUrl } = await swahili.post<{ redirectUrl: string }>('/api/auth/link-google/start');
  const opened = (await testVisitor()).withHeaders({ 'accept-language': 'en-GB' });
  expect(await (await opened.send('GET', redirectUrl)).text()).toContain('Unganisha akaunti ya Google');
});

test('a name in use, a missing record and a field left out are refused in Swahili', async () => {
  const { api } = await testCompany();
  const swahili = api.withHeaders({ 'accept-language': 'sw' });
  await api.post(CUSTOMERS, { displayName: 'Duka la Asha' });
  // `send` hands back a refusal as a response whose message can be read, where `post` and `get`
  // would reject.
  const refused = async (...request: Parameters<typeof api.send>) =>
    ((await (await swahili.send(...request)).json()) as { message: string }).message;
  expect([
    await refused('POST', CUSTOMERS, { displayName: 'Duka la Asha' }),
    await refused('GET', `${CUSTOMERS}/none`),
    await refused('POST', '/api/crm/contacts', { phoneNumber: 5 }),
  ]).toEqual(['Jina Duka la Asha tayari linatumika.', 'Mteja hakupatikana.', 'Sehemu ya namba ya simu si sahihi.']);
});

test("a case's timeline reads in the language of whoever opens it, also within another text", async () => {
  const { api } = await testCompany();
  const { clientId } = await api.post<{ clientId: string }>('/api/attorneys/clients', {
    displayName: 'Asha',
    clientKind: 'person',
  });
  const { matterId } = await api.post<{ matterId: string }>('/api/attorneys/matters', { title: 'Kesi', clientId });
  await api.post(`/api/attorneys/matters/${matterId}/engagements`, { feeModel: 'hourly', status: 'signed' });
  // The quotes in the expected texts make them match a whole JSON string, not a part of a longer
  // one. Both languages are read from the same matter, so a title cannot be fixed in one language
  // when it is written.
  const titles = async (language: string) =>
    JSON.stringify(
      await api.withHeaders({ 'accept-language': language }).get(`/api/attorneys/matters/${matterId}/pack`),
    );
  expect(await titles('en')).toContain('"Case opened"');
  expect(await titles('en')).toContain('"Engagement recorded: hourly fee"');
  expect(await titles('sw')).toContain('"Shauri limefunguliwa"');
  expect(await titles('sw')).toContain('"Mkataba wa ada umerekodiwa: kwa saa"');
});

test('an edited record keeps the language that its editor does not read, and the marks of both never come in', async () => {
  const { api, context } = await testCompany();
  const swahili = api.withHeaders({ 'accept-language': 'sw' });
  const { customerId } = await api.post<Customer>(CUSTOMERS, { displayName: 'Asha' });
  const path = `${CUSTOMERS}/${customerId}`;
  // Written through the collection, because a request cannot bring in a text of both languages, as
  // the end of this test shows.
  customers.update(context, customerId, { notes: inBoth(['Pays late', 'Huchelewa kulipa']) });
  // The English reader sends the whole record back, with `notes` as plain `Pays late`. That
  // unchanged half must not overwrite the Swahili one.
  await api.put(path, { ...(await api.get<Customer>(path)), phone: '0754 000 111' });
  expect(await swahili.get(path)).toMatchObject({ phone: '0754 000 111', notes: 'Huchelewa kulipa' });
  // Marks that a client sends are dropped and the parts are joined as plain text, so the English
  // reader gets `Pays early` and not just `Pays`.
  await swahili.put(path, { notes: inBoth(['Pays', ' early']) });
  expect(await api.get(path)).toMatchObject({ notes: 'Pays early' });
});
