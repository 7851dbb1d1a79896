import type { AgentMessage } from '#contract/ai/agent-session.ts';
import { refuseAsNotConfigured } from './not-configured.ts';

interface LanguageModel {
  answer: (conversation: readonly AgentMessage[]) => { text: string; inputTokens: number; outputTokens: number };
}

/** The local server has no model, and says so. Journeys play one by replacing `answer`. */
export const languageModel: LanguageModel = { answer: () => refuseAsNotConfigured('An AI model') };
