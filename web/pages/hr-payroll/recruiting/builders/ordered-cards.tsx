/*
 * Draws a list of cards that the user can reorder, select, delete and, if the caller wishes,
 * insert between. The component holds no copy of the list: each change is passed as a new array to
 * onChange, and the caller must hand it back through items. The one thing it keeps itself is the
 * card being dragged. Cards are recognised by object identity, both for the selection and for
 * moving.
 */
import { ArrowDown, ArrowUp, GripVertical, Plus, Trash2 } from 'lucide-preact';
import { Fragment, type ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import './builders.css';

interface OrderedCardsProps<Item> {
  id: string;
  items: Item[];
  onChange: (items: Item[]) => void;
  keyOf: (item: Item) => string;
  /**
   * Must be the very object found in items, since it is compared with ===; an equal copy would
   * leave no card highlighted.
   */
  selected: Item | undefined;
  onSelect: (item: Item) => void;
  deleteLabel: string;
  /** The card's line, between its grip and its buttons. */
  summary: (item: Item, position: number) => ComponentChildren;
  /** Under the line of the selected card. */
  editor?: ComponentChildren;
  accent?: (item: Item) => string;
  /** Puts a button into every gap. */
  insert?: { label: string; run: (position: number) => void };
}

/** Cards that are put in order by dragging or by their arrows. The last one cannot be deleted. */
export function OrderedCards<Item>(props: OrderedCardsProps<Item>) {
  const { items, onChange, onSelect, insert } = props;
  // Undefined means no drag from this list is under way, and then the cards ignore anything
  // dragged over or dropped on them.
  const [dragged, setDragged] = useState<Item>();

  // The item is taken out first, so position is its index in the finished list. Moving A to 2 in
  // A, B, C leaves B, C, and then gives B, C, A; moving C to 0 gives C, A, B.
  function move(item: Item, position: number) {
    onChange(items.filter((other) => other !== item).toSpliced(position, 0, item));
  }

  // The position is the index the new item will get: 0 is above the first card, and items.length
  // is below the last.
  const gap = (position: number) =>
    insert && (
      <IconButton
        class="ordered-insert"
        icon={Plus}
        size="small"
        label={insert.label}
        onClick={() => insert.run(position)}
      />
    );

  // The whole card accepts a drop, but only its line can be dragged, which leaves the editor below
  // free for selecting text. Cancelling the dragover event is what makes the browser allow a drop.
  // A click on a button or input inside the line does not select the card, so those controls must
  // do so themselves if they want it.
  const drawCard = (item: Item, position: number) => (
    <div
      class={classNames(
        'card ordered-card',
        item === props.selected && 'is-selected',
        item === dragged && 'is-dragged',
      )}
      style={props.accent && { '--card-accent': props.accent(item) }}
      onDragOver={(event) => dragged !== undefined && event.preventDefault()}
      onDrop={() => dragged !== undefined && move(dragged, position)}
    >
      <div
        class="ordered-line"
        draggable
        onDragStart={() => setDragged(item)}
        onDragEnd={() => setDragged(undefined)}
        onClick={({ target }) => (target instanceof Element && target.closest('button, input')) || onSelect(item)}
      >
        <span class="ordered-grip" title={lang('Drag to reorder', 'Buruta ili kupanga upya')}>
          <GripVertical size={16} aria-hidden="true" />
        </span>
        {props.summary(item, position)}
        <span class="ordered-buttons">
          <IconButton
            icon={ArrowUp}
            size="small"
            label={lang('Move up', 'Sogeza juu')}
            disabled={position === 0}
            onClick={() => move(item, position - 1)}
          />
          <IconButton
            icon={ArrowDown}
            size="small"
            label={lang('Move down', 'Sogeza chini')}
            disabled={position === items.length - 1}
            onClick={() => move(item, position + 1)}
          />
          <IconButton
            icon={Trash2}
            size="small"
            label={props.deleteLabel}
            disabled={items.length === 1}
            onClick={() => onChange(items.toSpliced(position, 1))}
          />
        </span>
      </div>
      {item === props.selected && props.editor && <div class="ordered-editor">{props.editor}</div>}
    </div>
  );

  // The key sits on the Fragment so that a card and the gap after it move as one, and a reordered
  // card keeps its DOM nodes and focusable inputs.
  return (
    <div id={props.id} class="ordered-cards">
      {gap(0)}
      {items.map((item, position) => (
        <Fragment key={props.keyOf(item)}>
          {drawCard(item, position)}
          {gap(position + 1)}
        </Fragment>
      ))}
    </div>
  );
}
