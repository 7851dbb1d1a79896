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

/** One record for each answered question. It outlives its session. */
export const agentUsage = defineCollection<{ usageId: string; inputTokens: number; outputTokens: number }, 'usageId'>({
  name: 'ai-agent-usage',
  module: 'ai_agent',
  noun: 'usage record',
  idField: 'usageId',
});
