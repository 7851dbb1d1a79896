import { type ReadonlySignal, type Signal, useComputed, useSignal } from '@preact/signals';
import { lang } from '#core/language.ts';

/** What is typed into a picker's box and not chosen yet. */
export interface PickerText {
  /** Absent while the box shows what is chosen. */
  typed: Signal<string | undefined>;
  isOpen: Signal<boolean>;
  /** The box was left before the list of its text had come. */
  isAwaited: Signal<boolean>;
  /** As long as it is true, nobody can say that the text is no choice. */
  isUndecided: ReadonlySignal<boolean>;
  /** For the field's checks: a text in the box is no choice, and must not be lost with a save that has waited. */
  problem: () => string | undefined;
}

interface TextBox {
  typed?: Signal<string | undefined> | undefined;
  create?: unknown;
  createLabel?: ((typed: string) => string | undefined) | undefined;
}

function wayOn(text: string, { create, createLabel }: TextBox): string {
  if (!create)
    return lang(
      'Not chosen yet. Choose from the list, or empty the box.',
      'Bado hujachagua. Chagua kwenye orodha, au futa ulichoandika.',
    );
  const own = createLabel?.(text);
  const button = own ? `“${own}”` : lang('Create', 'Unda');
  return lang(`Choose from the list, or press ${button}.`, `Chagua kwenye orodha, au bonyeza ${button}.`);
}

export function usePickerText(box: TextBox = {}): PickerText {
  const own = useSignal<string | undefined>(undefined);
  const isOpen = useSignal(false);
  const isAwaited = useSignal(false);
  const isUndecided = useComputed(() => isOpen.value || isAwaited.value);
  const typed = box.typed ?? own;
  const problem = () => {
    const text = typed.value?.trim();
    return text ? wayOn(text, box) : undefined;
  };
  return { typed, isOpen, isAwaited, isUndecided, problem };
}
