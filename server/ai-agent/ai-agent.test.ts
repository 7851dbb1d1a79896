/*
 * Runs the assistant through its HTTP routes, with a fresh company for each test. The tests cover
 * who owns a session, the figures in the answers, the life of a proposed write, what is said about
 * a page, and the daily limit. Two helpers connect a provider key and hold one conversation whose
 * questions all carry the same page context.
 */
import { expect, test } from 'vitest';
import type { ToolCall } from '#contract/ai/agent-session.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { RECORD_KINDS } from './agent-tools.ts';

test("a session takes its roles from the token, is its author's alone, and admits that there is no model", async () => {
  const owner = await testCompany();
  const colleague = owner.addMember({ roles: ['cpa'] });
  // The body claims the owner's id and role; the session must still carry the colleague's.
  const session = await colleague.api.post<{ sessionId: string }>('/api/ai-agent/sessions', {
    userId: owner.member.userId,
    userRoles: ['owner'],
  });
  expect(session).toMatchObject({ userId: colleague.member.userId, userRoles: ['cpa'] });

  const path = `/api/ai-agent/sessions/${session.sessionId}`;
  // Even the company's owner is told that a colleague's session does not exist.
  await expect(owner.api.get(path)).rejects.toMatchObject({ status: 404 });
  await expect(colleague.api.post(`${path}/messages`, { content: 'Habari' })).rejects.toMatchObject({
    error: 'not_configured',
  });
});

test('with a key the sandbox answers, says what it is, and keeps the books from those without the module', async () => {
  const owner = await testCompany();
  await owner.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  // One unit at 500,000 with a rate of 0.18 gives 90,000 of tax and a total of 590,000. The
  // answers below show the total as owed by customers, the tax as owed to TRA and the net amount
  // as profit.
  const lines = [{ description: 'Rent', unitPrice: 500_000, taxRate: 0.18 }];
  await owner.api.post('/api/accounting/invoices', { customerName: 'Juma', status: 'sent', lines });

  async function ask({ api }: SignedIn, content: string) {
    // Each question opens its own session, so no earlier answer can influence it.
    const { sessionId } = await api.post<{ sessionId: string }>('/api/ai-agent/sessions', {});
    return (await api.post(`/api/ai-agent/sessions/${sessionId}/messages`, { content })).reply;
  }
  expect(await ask(owner, 'Wateja wanadaiwa kiasi gani?')).toMatch(/590,000.*Sandbox answer/s);
  expect(await ask(owner, 'What do we owe TRA?')).toContain('| 90,000 |');
  expect(await ask(owner, 'Summarize my P&L')).toContain('| Net profit | 500,000 |');
  expect(await ask(owner.addMember({ moduleAccess: ['inventory'] }), 'Our profit?')).toContain('no rule');
});

/**
 * Keeps one session for all its calls, because a decision finds a tool call only in the session
 * that proposed it.
 */
async function assistantOf({ api }: SignedIn) {
  const { sessionId } = await api.post<{ sessionId: string }>('/api/ai-agent/sessions', {});
  const post = <Reply>(path: string, body?: object) =>
    api.post<Reply>(`/api/ai-agent/sessions/${sessionId}/${path}`, body);
  // These lines have the form that offersOf reads. The first has no tab and becomes an action; the
  // second has one and becomes a section to navigate to.
  const page = `[INTERNAL_FRONTEND_CONTEXT]
- accounting:newTax | label=New tax | module=accounting
- accounting:taxes | label=Taxes | module=accounting | tab=taxes`;
  return {
    decide: (decision: string, call?: ToolCall) => post(`${decision}/${call?.id}`),
    ask: async (words: string) =>
      (await post<{ toolCalls: ToolCall[] }>('messages', { content: `${words}\n\n${page}` })).toolCalls,
    answerTo: async (words: string) =>
      (await post<{ reply: string }>('messages', { content: `${words}\n\n${page}` })).reply,
  };
}

async function companyWithKey() {
  const owner = await testCompany();
  await owner.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  return owner;
}

test("a proposed write runs once, only when confirmed, and with the member's own rights", async () => {
  const owner = await companyWithKey();
  const { ask, decide } = await assistantOf(owner);
  // The plural noun makes the rule split the names at " na ", which gives two pending calls in the
  // order of the names.
  const [kilimo, mavuno] = await ask('Ongeza wateja wawili: Kilimo Ltd na Mavuno Ltd');
  await decide('reject', mavuno);
  await expect(decide('confirm', mavuno)).rejects.toMatchObject({ status: 409 });
  // The second confirmation answers from the stored status. That it ran nothing shows at the end
  // of the test, where the list holds Kilimo Ltd once.
  for (const reply of [await decide('confirm', kilimo), await decide('confirm', kilimo)]) {
    expect(reply).toMatchObject({ status: 'executed' });
  }
  await expect(decide('reject', kilimo)).rejects.toMatchObject({ status: 409 });

  const outsider = await assistantOf(owner.addMember({ moduleAccess: ['teamwork'] }));
  // Proposing needs no rights. The route refuses only when the call is carried out, so the
  // confirmation itself succeeds and reports `failed`.
  const [refused] = await outsider.ask('Create the customer Siri Ltd');
  expect(await outsider.decide('confirm', refused)).toMatchObject({ status: 'failed' });
  expect(await outsider.ask('List my customers')).toMatchObject([{ status: 'failed' }]);
  expect(await ask('List my customers')).toMatchObject([{ result: [{ displayName: 'Kilimo Ltd' }] }]);
});

test('it tells what the page offers, in the language of the question', async () => {
  const { answerTo } = await assistantOf(await companyWithKey());
  // The two headings stand in separate paragraphs, so the pattern needs the `s` flag to reach
  // across the line breaks.
  expect(await answerTo('What can I do on this page?')).toMatch(/do here:\*\* New tax\..*this page:\*\* Taxes\./s);
  expect(await answerTo('Naweza kufanya nini hapa?')).toMatch(/hapa:\*\* New tax\..*huu:\*\* Taxes\./s);
});

test("every kind of record can be listed, the page's tabs are offered, and the day has 50 messages", async () => {
  const { ask } = await assistantOf(await companyWithKey());
  for (const { plural } of RECORD_KINDS)
    expect(await ask(`Show all ${plural}`)).toMatchObject([{ status: 'executed' }]);
  expect(await ask('Go to taxes')).toMatchObject([{ name: 'frontend.navigate', arguments: { tab: 'taxes' } }]);

  // Five kinds and one navigation make 6 messages; the loop sends 44 more to reach 50, and the
  // next one is refused.
  for (let asked = RECORD_KINDS.length + 1; asked < 50; asked += 1) await ask('Habari');
  await expect(ask('Habari')).rejects.toMatchObject({ status: 429 });
});
