import { type Signal, useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';

/** What is typed into a picker's box and not chosen yet. */
export interface PickerText {
  /** Absent while the box shows what is chosen. */
  typed: Signal<string | undefined>;
  isOpen: Signal<boolean>;
  /** For the field's checks: a text in the box is no choice, and must not be lost with a save that has waited. */
  problem: () => string | undefined;
}

export function usePickerText(given?: Signal<string | undefined>): PickerText {
  const own = useSignal<string | undefined>(undefined);
  const isOpen = useSignal(false);
  const typed = given ?? own;
  const problem = () =>
    typed.value?.trim()
      ? lang(
          'Not chosen yet. Choose from the list, or empty the box.',
          'Bado hujachagua. Chagua kwenye orodha, au futa ulichoandika.',
        )
      : undefined;
  return { typed, isOpen, problem };
}
