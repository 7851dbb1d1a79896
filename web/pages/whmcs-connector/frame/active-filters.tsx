import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Row } from '#ui/screen/layout.tsx';

interface ActiveFiltersProps {
  /** Begins the elements' ids. */
  list: 'client' | 'unpaid';
  /** Those without a value are not in force. */
  filters: { label: string; value: string | undefined; remove: () => void }[];
  onClear?: () => void;
}

/** Each filter in force, to be taken off alone or with the others. */
export function ActiveFilters({ list, filters, onClear }: ActiveFiltersProps) {
  const active = filters.filter(({ value }) => value);
  if (active.length === 0) return null;
  return (
    <Row id={`${list}ActiveFilters`} gap="tight">
      {active.map(({ label, value, remove }) => (
        <Badge key={label} onRemove={remove}>
          {`${label}: ${value}`}
        </Badge>
      ))}
      <Button
        id={`${list}ClearBtn`}
        variant="link"
        onClick={onClear ?? (() => active.forEach(({ remove }) => remove()))}
      >
        {lang('Clear all', 'Ondoa zote')}
      </Button>
    </Row>
  );
}
