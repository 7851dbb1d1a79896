/** A step that the model proposes, or that the service has run by itself. Servers differ in the names of its fields. */
export interface ToolCall {
  id?: string;
  toolCallId?: string;
  /** Dotted, as `customers.create`. The page runs those under `frontend.`. */
  name?: string;
  toolName?: string;
  arguments?: Record<string, unknown>;
  data?: Record<string, unknown>;
  /** `pending` when absent; then `approved`, `executed`, `failed` or `rejected`. */
  status?: string;
  requiresConfirmation?: boolean;
  result?: unknown;
  error?: string | undefined;
}

export interface ConfirmReply extends Pick<ToolCall, 'status' | 'result' | 'error'> {
  followUpReply?: string;
  pendingToolCalls?: ToolCall[];
}

export interface AgentAttachment {
  filename: string;
  mimeType: string;
  base64Data: string;
}

export interface TurnUsage {
  inputTokens: number;
  outputTokens: number;
  costTzs: number;
}

export interface AgentMessage {
  /** Anything but `user` is the assistant. */
  role: string;
  content?: string;
  /** Where some servers put the assistant's text. */
  reply?: string;
  toolCalls?: ToolCall[];
  attachments?: Partial<AgentAttachment>[];
}

export interface SessionSummary {
  sessionId: string;
  createdAt?: string;
  title?: string;
  lastMessagePreview?: string;
  activeModule?: string;
  messageCount?: number;
}

/** What the assistant would query, when it has no written reply. */
export interface QueryDescriptor {
  aiReply?: string;
  parsedIntent?: string;
  suggestedOperation?: string;
  safeApiCalls?: { method?: string; endpoint?: string }[];
}

export interface ReportTemplate {
  operationKey: string;
  displayName: string;
  description: string;
}

export interface AiUsage {
  recordCount?: number;
  totalInputTokens?: number;
  totalOutputTokens?: number;
}
