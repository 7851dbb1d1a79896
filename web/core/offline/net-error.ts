type NetErrorCode = 'online_required' | 'unserialisable_body' | 'no_indexeddb';

/** Why a write could neither be sent nor queued. */
export class VexlaNetError extends Error {
  override readonly name = 'VexlaNetError';
  readonly code: NetErrorCode;
  readonly details: { url: string; method: string } | undefined;

  constructor(code: NetErrorCode, message: string, details?: { url: string; method: string }) {
    super(message);
    this.code = code;
    this.details = details;
  }
}
