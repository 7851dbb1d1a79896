import type { LucideIcon } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { moveFocusByArrow } from '../arrow-keys.ts';
import { present, type OptionalItems } from '../present.ts';
import './tabs.css';

export interface TabOption<Value> {
  value: Value;
  label: string;
  icon?: LucideIcon;
  count?: number;
  disabled?: boolean;
}

interface TabsProps<Value> {
  /** What is being chosen, for screen readers. */
  label: string;
  options: OptionalItems<TabOption<NoInfer<Value>>>;
  value: Value;
  onChange: (value: NoInfer<Value>) => void;
  id?: string;
}

interface TabStripProps<Value> extends TabsProps<Value> {
  /** Stands beside the content, not above it. */
  vertical?: boolean;
}

function OptionContent<Value>({ option }: { option: TabOption<Value> }) {
  return (
    <>
      {option.icon && <option.icon size={15} aria-hidden="true" />}
      <span class="truncate">{option.label}</span>
      {option.count !== undefined && <span class="tab-count">{option.count}</span>}
    </>
  );
}

/** Brings the chosen tab into a strip that is wider than the screen, and scrolls nothing else. */
function useChosenInSight(value: unknown) {
  const strip = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const row = strip.current?.getBoundingClientRect();
    const tab = strip.current?.querySelector('[aria-selected=true]')?.getBoundingClientRect();
    if (!strip.current || !row || !tab || (tab.left >= row.left && tab.right <= row.right)) return;
    strip.current.scrollLeft += (tab.left + tab.right - row.left - row.right) / 2;
  }, [value]);
  return strip;
}

/** Underlined tabs that switch the content below them. */
export function Tabs<Value extends string | number>({ vertical, ...props }: TabStripProps<Value>) {
  const { label, options, value, onChange, id } = props;
  const strip = useChosenInSight(value);
  return (
    <div
      ref={strip}
      id={id}
      class="tabs"
      role="tablist"
      aria-label={label}
      aria-orientation={vertical ? 'vertical' : undefined}
      onKeyDown={(event) => moveFocusByArrow(event, vertical ? 'vertical' : 'horizontal')?.click()}
    >
      {present(options).map((option) => (
        <button
          key={option.value}
          type="button"
          role="tab"
          class="tab"
          aria-selected={option.value === value}
          tabIndex={option.value === value ? 0 : -1}
          disabled={option.disabled}
          onClick={() => onChange(option.value)}
        >
          <OptionContent option={option} />
        </button>
      ))}
    </div>
  );
}

/** A compact choice of one among a few: a status filter, a period, a view. */
export function Segmented<Value extends string | number>({ label, options, value, onChange, id }: TabsProps<Value>) {
  return (
    <div id={id} class="segmented" role="group" aria-label={label}>
      {present(options).map((option) => (
        <button
          key={option.value}
          type="button"
          class="segment"
          aria-pressed={option.value === value}
          disabled={option.disabled}
          onClick={() => onChange(option.value)}
        >
          <OptionContent option={option} />
        </button>
      ))}
    </div>
  );
}

interface SegmentedLinksProps {
  label: string;
  links: OptionalItems<{ href: string; label: string; current: boolean }>;
}

/** Looks like `Segmented`, but each choice is a page of its own, as the modes of an app are. */
export function SegmentedLinks({ label, links }: SegmentedLinksProps) {
  return (
    <nav class="segmented" aria-label={label}>
      {present(links).map((link) => (
        <a key={link.href} class="segment" href={link.href} aria-current={link.current ? 'page' : undefined}>
          {link.label}
        </a>
      ))}
    </nav>
  );
}
