/*
 * Draws the chat page: a screen around the team chat, whose main button runs the 'openNewChat'
 * page action by name.
 */
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { TeamChat } from '#features/chat/team-chat.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import './chat-section.css';

export function View() {
  return (
    <Screen
      id="vxChatMount"
      title={lang('Chat', 'Gumzo')}
      mainAction={{ label: lang('New chat', 'Gumzo jipya'), run: () => runPageAction('openNewChat') }}
    >
      <TeamChat />
    </Screen>
  );
}
