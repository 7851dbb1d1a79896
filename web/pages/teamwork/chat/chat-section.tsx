import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen.tsx';

export function View() {
  return <Screen title={lang('Chat', 'Gumzo')}>{lang('Loading chat…', 'Inapakia gumzo…')}</Screen>;
}
