export interface AgentMessage {
  /** Anything but `user` is the assistant. */
  role: string;
  content?: string;
  /** Where some servers put the assistant's text. */
  reply?: string;
}

export interface SessionSummary {
  sessionId: string;
  createdAt?: string;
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
