import { signal, useComputed, useSignal } from '@preact/signals';
import { ArrowLeft } from 'lucide-preact';
import type { ComponentChildren, ComponentType } from 'preact';
import { IconButton } from '../actions/button.tsx';
import type { Action } from '../actions/menu.tsx';
import { classNames } from '../class-names.ts';
import { WORDS } from '../common-words.ts';
import { present, type OptionalItems } from '../present.ts';
import { isPhoneLayout } from '../theme/phone-layout.ts';
import { MainButton, MoreActions, type ScreenAction } from './screen-actions.tsx';
import { ScreenContext, type ScreenLists } from './screen-context.ts';
import './screen.css';

export interface ScreenTools {
  /** Narrows what every screen shows, as a timeframe does. */
  Filter?: ComponentType;
  actions?: OptionalItems<ScreenAction>;
}

/** What a page adds to the heading of each of its screens. It is asked while the screen is drawn. */
export const screenTools = signal<() => ScreenTools>();

/** Beside the buttons of a phone, a word such as Yaliyopokelewa needs a smaller size to stay whole. */
const hasLongWord = (title: string) => title.split(' ').some((word) => word.length > 10);

/** A longer title, such as a record's name, takes a line of its own on a phone. */
const LONGEST_BESIDE = 40;

/** A total or a period belongs to the list below it, where a phone leaves out what merely explains the screen. */
const hasFigure = (description: ComponentChildren) => typeof description !== 'string' || /\d/.test(description);

interface ScreenProps {
  title: string;
  description?: ComponentChildren;
  /** Beside the title, such as the status of the record shown. */
  badge?: ComponentChildren;
  /** The one primary button, with a plus unless it has an icon. The screen's list repeats it while it is empty. */
  mainAction?: Action | false;
  /** Secondary buttons, which a phone folds into the title's menu. */
  moreActions?: OptionalItems<ScreenAction>;
  /** Whatever is no action, such as a select of years. A list's filters belong to the list. */
  controls?: ComponentChildren;
  /** Adds a back arrow, for a detail screen. */
  onBack?: () => unknown;
  /** A readable width, for settings and long forms. */
  narrow?: boolean;
  id?: string;
  children?: ComponentChildren;
}

/** A section of a module page: its heading, then its children evenly spaced. The page frame pads it. */
export function Screen({ title, description, badge, controls, onBack, narrow, id, children, ...props }: ScreenProps) {
  const { Filter, actions: pageActions = [] } = screenTools.value?.() ?? {};
  const mainAction = props.mainAction || undefined;
  const moreActions = present([...(props.moreActions ?? []), ...pageActions]);
  const listCount = useSignal(0);
  const hasOneList = useComputed(() => listCount.value === 1);
  const lists: ScreenLists = { count: listCount, hasOne: hasOneList, mainAction, PageFilter: Filter };
  const HeadingFilter = Filter && isPhoneLayout.value && hasOneList.value ? undefined : Filter;

  return (
    <section id={id} class={classNames('screen', narrow && 'screen-narrow')}>
      <div class="screen-header">
        <div class="screen-heading">
          <div class="screen-title">
            {onBack && <IconButton icon={ArrowLeft} size="small" label={WORDS.back()} onClick={onBack} />}
            <h1 class={classNames(hasLongWord(title) && 'has-long-word', title.length > LONGEST_BESIDE && 'is-long')}>
              {title}
            </h1>
            {badge}
          </div>
          {description && (
            <div class={classNames('screen-description', hasFigure(description) && 'has-figure')}>{description}</div>
          )}
        </div>
        {(HeadingFilter || controls) && (
          <div class="screen-controls">
            {HeadingFilter && <HeadingFilter />}
            {controls}
          </div>
        )}
        {(mainAction || moreActions.length > 0) && (
          <div class="screen-actions">
            <MoreActions actions={moreActions} />
            {mainAction && <MainButton action={mainAction} />}
          </div>
        )}
      </div>
      <ScreenContext.Provider value={lists}>{children}</ScreenContext.Provider>
    </section>
  );
}
