/*
 * Follows a company's workspace through the API: its provider credentials, the settings each kind
 * of member may change, its monthly usage, and its transfer and deletion. Several tests look past
 * the responses into the database or the disk, to prove that a secret or a deleted company left no
 * trace.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { MonthUsage } from '#contract/tenants/usage.ts';
import { storeMedia } from '#server/platform/media/media-store.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

/**
 * One distinctive value serves as the secret in all the credential bodies, so a single search
 * finds it wherever it turns up.
 */
const SECRET = 'kiboko-siri-9431';
const SMS = { provider: 'nextsms', username: 'amani', password: SECRET, senderName: 'AMANI' };

/**
 * Each row gives the method and address of the write, its body, and the address where the saved
 * connection is read back.
 */
const CREDENTIALS = [
  [
    'POST',
    '/api/payments/gateways/credentials',
    { provider: 'clickpesa', mode: 'sandbox', credentials: { apiKey: SECRET } },
    '/api/payments/gateways/settings',
  ],
  ['PUT', '/api/notification-settings/sms', SMS, '/api/notification-settings'],
  [
    'PUT',
    '/api/notification-settings/email',
    { provider: 'gmail', user: 'amani@example.com', password: SECRET, host: 'smtp.gmail.com', port: 465, secure: true },
    '/api/notification-settings',
  ],
  ['PUT', '/api/ai-provider-auth/api-key', { provider: 'openai', apiKey: SECRET }, '/api/ai-provider-auth/connection'],
  [
    'POST',
    '/api/social-media/whatsapp/connect-manual',
    { phoneNumberId: '1', wabaId: '2', accessToken: SECRET },
    '/api/social-media/connections',
  ],
] as const;

test.each(CREDENTIALS)(
  '%s %s is for administrators, and its secret is neither stored nor returned',
  async (method, path, body, readPath) => {
    const owner = await testCompany();
    // The accountant goes first, so the refusal cannot depend on credentials that are already
    // saved.
    expect((await owner.addMember({ roles: ['accountant'] }).api.send(method, path, body)).status).toBe(403);

    const saved = await owner.api.send(method, path, body);
    expect(saved.status).toBe(200);
    // Gathers the places where the secret could show in clear: the answer to the write, the later
    // read, and the data of the records table.
    const seen = [await saved.text(), await owner.api.get(readPath), owner.context.db.all('SELECT data FROM records')];
    expect(JSON.stringify(seen)).not.toMatch(new RegExp(SECRET));
  },
);

// The third row mixes taxTypes with sealImageUrl, a key left to administrators, and that one is
// enough to refuse the request. The invoice counter is open to accounting and closed to inventory,
// while the invoice style is open to a member of either.
test.each([
  [['accounting'], { paymentDetails: 'Pay me instead' }, 403],
  [['accounting'], { invoicePaymentDetails: 'Pay me instead' }, 403],
  [['accounting'], { taxTypes: [], sealImageUrl: '' }, 403],
  [['accounting'], { invoiceNextNumber: 7, 'inv-next-number': 7 }, 200],
  [['inventory'], { invoiceNextNumber: 7 }, 403],
  [['inventory'], { 'pref:vexla-invoice-style': 'classic' }, 200],
])('a member of %j who changes %j gets %i', async (moduleAccess, changes, status) => {
  const { api } = (await testCompany()).addMember({ moduleAccess });
  expect((await api.send('PATCH', '/api/tenants/settings', changes)).status).toBe(status);
});

test("an own gateway spends no credits, Twilio opens other countries, and the month's usage counts it all", async () => {
  const { api } = await testCompany();
  const text = (to: string) => api.post('/api/bulk-sms/messages', { to, body: 'Habari' });
  // Sent before the company has a gateway of its own, so this is the message that costs credits.
  await text('0712345678');
  await api.put('/api/notification-settings/sms', SMS);
  expect(await text('0712345678')).toMatchObject({ senderId: 'AMANI' });
  // This refused message must not count: four sends are tried up to the end of the test, and usage
  // reports three.
  await expect(text('+254712345678')).rejects.toMatchObject({ error: 'twilio_required' });
  await api.put('/api/notification-settings/sms', {
    ...SMS,
    provider: 'twilio',
    senderName: '+1555',
    international: true,
  });
  expect(await text('+254712345678')).toMatchObject({ senderId: '+1555' });
  await api.post('/api/accounting/accounts', { accountCode: '6990', name: 'Tea', category: 'expense' });

  const { channels, modules } = await api.get<MonthUsage>('/api/tenants/usage');
  // The 30 shillings are the first message's cost alone, as the two sent through the company's own
  // gateways add nothing.
  expect(channels[0]).toMatchObject({ channel: 'sms', sent: 3, costTzs: 30 });
  expect(modules[0]).toMatchObject({ module: 'accounting', actions: 1, created: 1 });
});

test('only the owner hands over or deletes a company, and nothing of it is left', async () => {
  const [founder, neighbour] = [await testCompany(), await testCompany()];
  const heir = founder.addMember({ roles: ['cashier'], moduleAccess: ['pos'] });
  const path = `/api/tenants/${founder.tenantId}`;
  // The item, the backup and the voice note put data in different stores, each of which the
  // deletion has to clear.
  await founder.api.post('/api/inventory/items/bulk', { items: [{ name: 'Cement', standardCost: 500, quantity: 4 }] });
  await founder.api.post('/api/backup/trigger');
  const { mediaId } = storeMedia(founder.context, { name: 'sauti.ogg', bytes: Buffer.from('OggS') });
  const voiceNote = join(founder.context.mediaDir, mediaId);
  expect(existsSync(voiceNote)).toBe(true);
  await founder.api.post('/api/tenants/transfer-ownership', { newOwnerId: heir.member.userId });

  // The founder is still signed in but no longer the owner, so the refusal is about ownership. The
  // neighbour gets a 404 for the same address.
  await expect(founder.api.delete(path)).rejects.toMatchObject({ error: 'owner_required' });
  await expect(neighbour.api.delete(path)).rejects.toMatchObject({ status: 404 });
  await heir.api.delete(path);
  expect(existsSync(voiceNote)).toBe(false);

  const { db } = neighbour.context;
  // Reads the tables whole, across companies, so a row left under another column would still show
  // the founder's tenant id.
  const left = ['records', 'journal_entries', 'server_backups'].map((table) => db.all(`SELECT * FROM ${table}`));
  expect(JSON.stringify(left)).not.toMatch(founder.tenantId);
  // The founder's session died with the company, while the neighbour's call below must still
  // succeed, which shows that the deletion stopped at one tenant.
  await expect(founder.api.get('/api/auth/session')).rejects.toMatchObject({ status: 401 });
  await neighbour.api.get('/api/auth/session');
});
