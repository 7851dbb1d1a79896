import type { AgentMessage } from '#contract/ai/agent-session.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

interface AgentSession {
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
