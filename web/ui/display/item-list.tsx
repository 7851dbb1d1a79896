import type { ComponentChildren } from 'preact';
import { useSingleRun } from '../actions/use-single-run.ts';
import { EmptyState } from '../feedback/empty-state.tsx';
import './item-list.css';

interface ItemProps {
  title: ComponentChildren;
  detail?: ComponentChildren;
  /** An avatar or an icon box. */
  leading?: ComponentChildren;
  /** An amount, a badge or buttons. */
  trailing?: ComponentChildren;
  /** Either makes the whole item clickable; buttons in `trailing` still work. */
  href?: string;
  onClick?: () => unknown;
  selected?: boolean;
}

/** A short list of things in a card or a drawer, where a table would be too much. */
export function ItemList({ label, children }: { label?: string; children: ComponentChildren }) {
  return (
    <ul class="item-list plain-list" aria-label={label}>
      {children}
    </ul>
  );
}

function ItemTitle({ title, href, onClick }: ItemProps) {
  const { run } = useSingleRun();
  if (href)
    return (
      <a class="item-title item-opener" href={href}>
        {title}
      </a>
    );
  if (onClick)
    return (
      <button type="button" class="item-title item-opener" onClick={() => void run(onClick)}>
        {title}
      </button>
    );
  return <div class="item-title">{title}</div>;
}

export function Item(props: ItemProps) {
  return (
    <li class="item" aria-current={props.selected || undefined}>
      {props.leading}
      <div class="item-text">
        <ItemTitle {...props} />
        {props.detail && <div class="item-detail">{props.detail}</div>}
      </div>
      {props.trailing && <div class="item-trailing">{props.trailing}</div>}
    </li>
  );
}

/** The first few items, as a dashboard card shows them. */
export function ShortList({ most, empty, children }: { most: number; empty: string; children: ComponentChildren[] }) {
  return children.length > 0 ? (
    <ItemList>{children.slice(0, most)}</ItemList>
  ) : (
    <EmptyState compact>{empty}</EmptyState>
  );
}
