/*
 * Stores the assistant's conversations, with the messages and their tool calls kept inside the
 * session record. Callers holding a session id from a request go through ownSession.
 */
import type { AgentMessage } from '#contract/ai/agent-session.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';

export interface AgentSession {
  sessionId: string;
  userId: string;
  userRoles: string[];
  activeModule: string;
  messages: AgentMessage[];
}

export const agentSessions = defineCollection<AgentSession, 'sessionId'>({
  name: 'ai-agent-sessions',
  module: 'ai_agent',
  noun: 'session',
  idField: 'sessionId',
});

/** A conversation is its author's alone. */
export function ownSession(context: MemberContext, sessionId: string) {
  const session = agentSessions.get(context, sessionId);
  // Another member's session is refused as missing, not as forbidden.
  return session.userId === context.userId ? session : refuseAsMissing('session');
}
