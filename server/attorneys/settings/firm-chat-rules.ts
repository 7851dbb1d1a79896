import { defineChatRules } from '#server/outside/language-model.ts';

defineChatRules([
  {
    // The connectivity test of the firm's settings.
    asks: /^reply with exactly one word: (\w+)\..*attorneys/i,
    modules: ['attorneys'],
    answer: (_context, [, word = '']) => ({ text: word }),
  },
]);
