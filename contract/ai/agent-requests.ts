import type { OfTenant } from '../requests.ts';
import type {
  AgentAttachment,
  AgentMessage,
  ConfirmReply,
  SessionSummary,
  ToolCall,
  TurnUsage,
} from './agent-session.ts';

type NewSession = OfTenant & { activeModule: string; userId: string };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /ai-agent/status': { reply: { activeProvider?: string | undefined; status?: string } };
    /** The assistant sends roles and permissions, the chat's bot a locale, and a firm's test roles and a locale. */
    'POST /ai-agent/sessions': {
      body:
        | (NewSession & { userRoles: string[]; userPermissions?: string[] })
        | (NewSession & { locale: string; userRoles?: string[] });
      reply: { sessionId: string };
    };
    'GET /ai-agent/sessions': { query: OfTenant; reply: { sessions?: SessionSummary[] } };
    'GET /ai-agent/sessions/:sessionId': { query: OfTenant; reply: { messages?: AgentMessage[] } };
    'DELETE /ai-agent/sessions/:sessionId': { query: OfTenant };
    /** The chat's bot names the company in a header, in place of the query. */
    'POST /ai-agent/sessions/:sessionId/messages': {
      query: Partial<OfTenant>;
      body: OfTenant & { content: string; attachments?: AgentAttachment[] };
      reply: {
        reply?: string;
        content?: string;
        messages?: AgentMessage[];
        message?: string;
        toolCalls?: ToolCall[];
        usage?: Partial<TurnUsage>;
      };
    };
    'POST /ai-agent/sessions/:sessionId/confirm/:toolCallId': { query: OfTenant; reply: ConfirmReply };
    'POST /ai-agent/sessions/:sessionId/reject/:toolCallId': { query: OfTenant; own: true };
    /** Reports a tool that the page has run. */
    'POST /ai-agent/sessions/:sessionId/complete/:toolCallId': {
      query: OfTenant;
      body: { result: unknown; status: 'executed' };
      reply: ConfirmReply;
      own: true;
    };
    'GET /ai-agent/daily-usage': { query: OfTenant; reply: { messagesUsed?: number; messagesLimit?: number } };
    /** Reached only through a link in a tool's result. */
    'GET /ai-agent/exports/:fileName': { reply: Blob; own: true };
  }
}
