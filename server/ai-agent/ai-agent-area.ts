import * as v from 'valibot';
import { answerChat } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { reply, route } from '#server/platform/route.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { agentSessions } from './agent-sessions.ts';

const sessionInput = v.object({ activeModule: v.optional(v.string(), '') });
const questionInput = v.object({ content: v.pipe(v.string(), v.trim(), v.nonEmpty(), v.maxLength(20_000)) });

/** A conversation is its author's alone. */
function ownSession(context: MemberContext, sessionId: string) {
  const session = agentSessions.get(context, sessionId);
  return session.userId === context.userId ? session : refuseAsMissing('session');
}

export const aiAgentArea = defineArea({
  prefix: '/api/ai-agent/sessions',
  modules: 'any-member',
  routes: [
    // The body also names a member and roles; only the token's count.
    route('POST /', { body: sessionInput }, (context) =>
      reply(
        201,
        agentSessions.insert(context, {
          ...context.body,
          userId: context.userId,
          userRoles: context.member.roles,
          messages: [],
        }),
      ),
    ),

    route('GET /:id', (context) => ownSession(context, context.params.id)),

    route('DELETE /:id', (context) => {
      agentSessions.remove(context, ownSession(context, context.params.id).sessionId);
      return { ok: true };
    }),

    route('POST /:id/messages', { body: questionInput }, (context) => {
      const session = ownSession(context, context.params.id);
      const asked = [...session.messages, { role: 'user', content: context.body.content }];
      const { text } = answerChat(context, asked);
      agentSessions.update(context, session.sessionId, { messages: [...asked, { role: 'assistant', content: text }] });
      return { reply: text };
    }),
  ],
});
