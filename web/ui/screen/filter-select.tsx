import { ChevronDown } from 'lucide-preact';
import './toolbar-controls.css';

/** A phone has room for two choices of so many letters beside each other. */
const LONGEST_ABREAST = 17;

interface FilterSelectProps<Value> {
  /** Spoken, not shown: the first option should say what the filter is, as "All Status" does. */
  label: string;
  /** The options of one `group` follow one another. */
  options: readonly { value: NoInfer<Value>; label: string; group?: string }[];
  value: Value;
  onChange: (value: NoInfer<Value>) => void;
  id?: string;
}

/** A light native select for a toolbar. Forms have their own, searchable one. */
export function FilterSelect<Value extends string | number>({
  label,
  options,
  value,
  onChange,
  id,
}: FilterSelectProps<Value>) {
  function choose(index: number) {
    const option = options[index];
    if (option) onChange(option.value);
  }

  const chosen = options.find((option) => option.value === value);
  return (
    <span class="filter-select" data-long={(chosen?.label?.length ?? 0) > LONGEST_ABREAST}>
      <select
        id={id}
        class="toolbar-control"
        aria-label={label}
        value={value}
        onChange={(event) => choose(event.currentTarget.selectedIndex)}
      >
        {[...Map.groupBy(options, (option) => option.group)].map(([group, own]) => {
          const listed = own.map((option) => (
            <option key={option.value} value={option.value}>
              {option.label}
            </option>
          ));
          return group ? <optgroup label={group}>{listed}</optgroup> : listed;
        })}
      </select>
      <ChevronDown size={14} aria-hidden="true" />
    </span>
  );
}
