import { expect, test } from 'vitest';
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
