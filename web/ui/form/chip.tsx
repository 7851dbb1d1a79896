import { X } from 'lucide-preact';
import { lang } from '#core/language.ts';

interface ChipProps {
  label: string;
  disabled?: boolean | undefined;
  onRemove: () => void;
}

export function Chip({ label, disabled, onRemove }: ChipProps) {
  return (
    <span class="vx-chip">
      <span>{label}</span>
      {!disabled && (
        <button type="button" aria-label={`${lang('Remove', 'Ondoa')} ${label}`} onClick={onRemove}>
          <X size={12} />
        </button>
      )}
    </span>
  );
}
