import { expect, test } from 'vitest';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';

test("a session takes its roles from the token, is its author's alone, and admits that there is no model", async () => {
  const owner = await testCompany();
  const colleague = owner.addMember({ roles: ['cpa'] });
  const session = await colleague.api.post<{ sessionId: string }>('/api/ai-agent/sessions', {
    userId: owner.member.userId,
    userRoles: ['owner'],
  });
  expect(session).toMatchObject({ userId: colleague.member.userId, userRoles: ['cpa'] });

  const path = `/api/ai-agent/sessions/${session.sessionId}`;
  await expect(owner.api.get(path)).rejects.toMatchObject({ status: 404 });
  await expect(colleague.api.post(`${path}/messages`, { content: 'Habari' })).rejects.toMatchObject({
    error: 'not_configured',
  });
});

test('with a key the sandbox answers, says what it is, and keeps the books from those without the module', async () => {
  const owner = await testCompany();
  await owner.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  const lines = [{ description: 'Rent', unitPrice: 500_000, taxRate: 0.18 }];
  await owner.api.post('/api/accounting/invoices', { customerName: 'Juma', status: 'sent', lines });

  async function ask({ api }: SignedIn, content: string) {
    const { sessionId } = await api.post<{ sessionId: string }>('/api/ai-agent/sessions', {});
    return (await api.post(`/api/ai-agent/sessions/${sessionId}/messages`, { content })).reply;
  }
  expect(await ask(owner, 'Wateja wanadaiwa kiasi gani?')).toMatch(/590,000.*Sandbox answer/s);
  expect(await ask(owner, 'What do we owe TRA?')).toContain('| 90,000 |');
  expect(await ask(owner, 'Summarize my P&L')).toContain('| Net profit | 500,000 |');
  expect(await ask(owner.addMember({ moduleAccess: ['inventory'] }), 'Our profit?')).toContain('no rule');
});
