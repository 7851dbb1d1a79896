export interface SessionEntry {
  sessionId: string;
  tenantId: string;
  current: boolean;
  createdAt: string;
  expiresAt: string;
  /** Present when the entry is an API key and not a device. */
  apiKeyLabel?: string | undefined;
}
