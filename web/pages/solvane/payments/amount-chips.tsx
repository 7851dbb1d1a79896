/*
 * Shows a row of small buttons that each offer a suggested amount, and draws nothing when there
 * are no suggestions.
 */
import { dotted } from '#core/dotted.ts';
import { formatMoney } from '#core/money.ts';
import { Button } from '#ui/actions/button.tsx';
import { Row } from '#ui/screen/layout.tsx';

interface AmountChipsProps {
  /**
   * Labels serve as keys, so two chips in one list must not share a label.
   */
  chips: readonly { label: string; amount: number }[];
  /**
   * Marks the chip of equal amount as pressed; null matches none.
   */
  amount: number | null;
  onPick: (amount: number) => void;
}

export function AmountChips({ chips, amount, onPick }: AmountChipsProps) {
  if (chips.length === 0) return null;
  return (
    <Row id="pChips" class="is-wide" gap="tight">
      {chips.map((chip) => (
        <Button key={chip.label} size="small" aria-pressed={chip.amount === amount} onClick={() => onPick(chip.amount)}>
          {dotted(chip.label, formatMoney(chip.amount))}
        </Button>
      ))}
    </Row>
  );
}
