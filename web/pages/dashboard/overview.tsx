import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { Screen } from '#ui/screen.tsx';

export function View() {
  return <Screen title={lang('Dashboard', 'Dashibodi')} description={companyName()} />;
}
