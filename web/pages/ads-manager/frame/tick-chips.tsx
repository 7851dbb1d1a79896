/*
 * Draws a group of toggle buttons and titled parts of a form. The chips keep no state: the caller
 * passes `chosen` and an `onClick`, and can use `toggled` to work out the next list of ticks.
 */
import { Check } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { PlatformMark } from './marks.tsx';
import './tick-chips.css';

/**
 * Gives a new array and leaves the given one as it was. Toggling b in [a, b] gives [a]; toggling c
 * gives [a, b, c], so order follows ticking.
 */
export function toggled<Item>(items: readonly Item[], item: Item): Item[] {
  return items.includes(item) ? items.filter((other) => other !== item) : [...items, item];
}

interface TickChipProps {
  platform: string;
  title: string;
  detail?: string;
  tooltip?: string;
  chosen: boolean;
  disabled?: boolean;
  onClick: () => unknown;
}

/**
 * Without a tooltip the detail serves as one. `disabled` and `onClick` reach the button through
 * the rest.
 */
export function TickChip({ platform, title, detail, tooltip = detail, chosen, ...button }: TickChipProps) {
  return (
    <button type="button" class="tick-chip" title={tooltip} aria-pressed={chosen} {...button}>
      <PlatformMark platform={platform} />
      <span>
        <strong>{title}</strong>
        {detail && <small>{detail}</small>}
      </span>
      <Check size={16} aria-hidden="true" />
    </button>
  );
}

export function TickChips({ label, children }: { label: string; children: ComponentChildren }) {
  return (
    <div class="tick-chips" role="group" aria-label={label}>
      {children}
    </div>
  );
}

/** A part of a long form, under a heading that may have a link beside it. */
export function FormPart({
  title,
  aside,
  children,
}: {
  title: string;
  aside?: ComponentChildren;
  children: ComponentChildren;
}) {
  return (
    <Stack gap="small">
      <Row justify="between">
        <h3>{title}</h3>
        {aside}
      </Row>
      {children}
    </Stack>
  );
}
