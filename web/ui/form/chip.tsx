/*
 * Shows a label with a button to remove it. The chip holds no state: the caller does the removing
 * in `onRemove`, and a disabled chip has no button.
 */
import { X } from 'lucide-preact';
import { classNames } from '../class-names.ts';
import { WORDS } from '../common-words.ts';

interface ChipProps {
  label: string;
  class?: string | undefined;
  disabled?: boolean | undefined;
  onRemove: () => void;
}

export function Chip({ label, disabled, onRemove, class: className }: ChipProps) {
  return (
    <span class={classNames('vx-chip', className)}>
      <span>{label}</span>
      {!disabled && (
        <button type="button" aria-label={`${WORDS.remove()} ${label}`} onClick={onRemove}>
          <X size={12} />
        </button>
      )}
    </span>
  );
}
