import { lang } from '#core/language.ts';
import { Screen } from '#ui/screen.tsx';
import { Workspace } from './workspace/workspace.tsx';

export function View() {
  return (
    <Screen title={lang('Reports & Downloads', 'Ripoti na Vipakuzi')}>
      <Workspace />
    </Screen>
  );
}
