/*
 * Tells a user whose role has no hotel tabs whom to ask; it checks no access itself, so whoever
 * shows it must have decided that.
 */
import { Lock } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Screen } from '#ui/screen/screen.tsx';

export function View() {
  return (
    <Screen title={lang('No hotel access', 'Huna ruhusa ya hoteli')}>
      <EmptyState icon={Lock}>
        {lang(
          'Your role has no hotel tabs enabled. Contact an administrator.',
          'Jukumu lako halina sehemu yoyote ya hoteli. Wasiliana na msimamizi.',
        )}
      </EmptyState>
    </Screen>
  );
}
