import { startModulePage } from '#shell/start-module-page.tsx';
import { chatActions, chatSection, startChatSoon } from './chat/navigation.ts';

startModulePage({
  module: 'teamwork',
  sections: [chatSection],
  actions: chatActions,
  onReady: startChatSoon,
});
