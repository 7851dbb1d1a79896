export const AI_PROVIDERS = { openai: 'OpenAI', google: 'Google', anthropic: 'Anthropic', openrouter: 'OpenRouter' };

/** Empty while the company has no provider of its own. */
export interface AiConnection {
  credentialMode?: 'account-auth' | 'byok' | undefined;
  provider?: string | undefined;
}
