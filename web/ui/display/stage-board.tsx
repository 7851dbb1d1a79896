/*
 * Draws cards in columns, one for each stage, and lets a card be moved by drag, arrow key or menu.
 * All three end in `move`, which asks `accepts` and then records the target in `moving` until
 * `onMove` settles. The local `stageOf` reads that record before the caller's, so columns, keys
 * and menus agree on where the card is meanwhile. The board never changes `cards` itself: unless
 * the caller's data has changed once `onMove` settles, the card is back in its old column.
 */
import { ArrowRightLeft } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '../actions/button.tsx';
import { Menu } from '../actions/menu.tsx';
import { classNames } from '../class-names.ts';
import { createRowSlots } from '../table/row-slots.ts';
import type { Tone } from '../theme/tone.ts';
import './card.css';
import './stage-board.css';

export interface Stage<Id extends string = string> {
  id: Id;
  label: string;
  tone?: Tone;
  /** Under the name, such as the stage's total. */
  summary?: ComponentChildren;
  /** Under the cards, such as an add button. */
  footer?: ComponentChildren;
}

interface StageBoardProps<Card, Id extends string> {
  label: string;
  stages: readonly Stage<Id>[];
  cards: readonly Card[];
  /** A stage draws only so many, and more on request. */
  cardsAtFirst?: number;
  /**
   * Has to be unique across the whole board, not just within a stage: pending moves are recorded
   * under it, and focus finds the card by it.
   */
  cardKey: (card: Card) => string;
  /**
   * A card whose stage is not among `stages` is not drawn, since each column looks up only its own
   * id.
   */
  stageOf: (card: Card) => string;
  drawCard: (card: Card) => ComponentChildren;
  /** The card shows in its new stage until this settles, then wherever `stageOf` says. */
  onMove?: (card: Card, stage: Id) => unknown;
  canMove?: (card: Card, stage: Id) => boolean;
  onOpen?: (card: Card) => unknown;
  /** Shown in a stage without cards. */
  empty?: string;
}

const ARROW_STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

/** Cards in columns. A card is moved by dragging, by the arrow keys, or from its menu. */
export function StageBoard<Card, Id extends string>(props: StageBoardProps<Card, Id>) {
  const { stages, cardKey, onMove, onOpen, canMove = () => true, cardsAtFirst = Infinity } = props;
  const board = useRef<HTMLDivElement>(null);
  const keyToFocus = useRef<string | null>(null);
  const [dragged, setDragged] = useState<Card>();
  const [dropStage, setDropStage] = useState<Id>();
  // The target stage of each card whose `onMove` has not settled, by card key.
  const [moving, setMoving] = useState<Partial<Record<string, Id>>>({});
  // Holds only the stages where more was asked for; the others use `cardsAtFirst`. Each request
  // doubles the limit, so 20 becomes 40, then 80.
  const [mostShown, setMostShown] = useState<Partial<Record<string, number>>>({});

  const cardSlots = useMemo(() => new Map<Id, ReturnType<typeof createRowSlots>>(), []);

  const stageOf = (card: Card) => moving[cardKey(card)] ?? props.stageOf(card);
  // A card on its way takes no second move until the first settles, so two calls of `onMove` for
  // one card never overlap.
  const accepts = (card: Card, stage: Id) => !moving[cardKey(card)] && stage !== stageOf(card) && canMove(card, stage);

  // A card is a new element in its new column, and the keyboard has to follow it there.
  useLayoutEffect(() => {
    // `moving` also changes when a move settles. The key is cleared after its first use, so that
    // focus is not pulled back to the card if the user has gone elsewhere by then.
    if (keyToFocus.current === null) return;
    board.current?.querySelector<HTMLElement>(`[data-card="${CSS.escape(keyToFocus.current)}"]`)?.focus();
    keyToFocus.current = null;
  }, [moving]);

  async function move(card: Card, stage: Id) {
    if (!onMove || !accepts(card, stage)) return;
    const key = cardKey(card);
    // Set before the state changes, because the layout effect reads it right after the render that
    // this change causes.
    keyToFocus.current = key;
    setMoving((all) => ({ ...all, [key]: stage }));
    try {
      await onMove(card, stage);
    } finally {
      // Runs on failure too, so a refused card goes back to where the caller's `stageOf` puts it.
      // The updater works on the latest record, which keeps the entries of other cards that began
      // to move during the wait.
      setMoving((all) => ({ ...all, [key]: undefined }));
    }
  }

  function handleKey(event: KeyboardEvent, card: Card) {
    // Keys pressed in the menu or in a control inside the card bubble up to here, and must not
    // move or open the card.
    if (event.target !== event.currentTarget) return;
    const step = ARROW_STEPS[event.key];
    if (step || event.key === 'Enter') event.preventDefault();
    if (event.key === 'Enter') onOpen?.(card);
    // Past either end the index finds nothing: from the first stage, ArrowLeft gives 0 - 1 = -1. A
    // neighbour that refuses the card is not skipped; `move` just returns.
    const neighbour = step && stages[stages.findIndex(({ id }) => id === stageOf(card)) + step];
    if (neighbour) void move(card, neighbour.id);
  }

  function endDrag() {
    setDragged(undefined);
    setDropStage(undefined);
  }

  const dropHandlers = (stage: Id) => ({
    onDragOver(event: DragEvent) {
      const allowed = dragged !== undefined && accepts(dragged, stage);
      // The browser allows a drop only where this event is cancelled, so a stage that refuses the
      // card gets no `onDrop`.
      if (allowed) event.preventDefault();
      setDropStage(allowed ? stage : undefined);
    },
    onDrop(event: DragEvent) {
      event.preventDefault();
      endDrag();
      // `dragged` is still the card here although `endDrag` has run: the state setter does not
      // alter the value this render holds.
      if (dragged !== undefined) void move(dragged, stage);
    },
  });

  const drawCard = (card: Card, slot: number | undefined, touch: () => void) => (
    <li
      key={slot}
      onFocusIn={touch}
      onPointerDown={touch}
      class={classNames('card', 'stage-card', card === dragged && 'stage-card-dragged')}
      data-card={cardKey(card)}
      tabIndex={0}
      draggable={onMove !== undefined}
      onDragStart={() => setDragged(card)}
      onDragEnd={endDrag}
      onKeyDown={(event) => handleKey(event, card)}
      onClick={({ target }) => (target instanceof Element && target.closest('a, button, input')) || onOpen?.(card)}
    >
      <div class="stage-card-content">{props.drawCard(card)}</div>
      {onMove && (
        <Menu
          iconOnly
          size="small"
          icon={ArrowRightLeft}
          label={lang('Move to', 'Hamishia')}
          actions={stages.map(({ id, label }) => accepts(card, id) && { label, run: () => move(card, id) })}
        />
      )}
    </li>
  );

  function drawCards(stage: Id, cards: Card[]) {
    const slots = cardSlots.get(stage) ?? createRowSlots();
    cardSlots.set(stage, slots);
    // The slot, not the card's key, becomes the `key` of the list item. Each stage keeps its own
    // slots between renders, and a card reports focus and pointer presses to them through `touch`.
    const places = slots.assign(cards.map(cardKey));
    return cards.map((card) => drawCard(card, places.get(cardKey(card)), () => slots.touch(cardKey(card))));
  }

  const cardsByStage = Map.groupBy(props.cards, stageOf);

  return (
    <div ref={board} class="stage-board" role="group" aria-label={props.label} tabIndex={0}>
      {stages.map((stage) => {
        const cards = cardsByStage.get(stage.id) ?? [];
        const most = mostShown[stage.id] ?? cardsAtFirst;
        return (
          <section
            key={stage.id}
            class={classNames('stage', dropStage === stage.id && 'stage-drop')}
            aria-label={stage.label}
            {...dropHandlers(stage.id)}
          >
            <div class="stage-heading" data-tone={stage.tone ?? 'neutral'}>
              <strong class="truncate">{stage.label}</strong>
              <span class="muted figure">{cards.length}</span>
              {stage.summary && <small class="stage-summary muted">{stage.summary}</small>}
            </div>
            <ul class="stage-cards plain-list">{drawCards(stage.id, cards.slice(0, most))}</ul>
            {cards.length > most && (
              <Button size="small" onClick={() => setMostShown({ ...mostShown, [stage.id]: most * 2 })}>
                {lang('Show more', 'Onyesha zaidi')}
              </Button>
            )}
            {cards.length === 0 && props.empty && <p class="stage-empty muted">{props.empty}</p>}
            {stage.footer}
          </section>
        );
      })}
    </div>
  );
}
