import type { ReadonlySignal, Signal } from '@preact/signals';
import { createContext, type ComponentType } from 'preact';
import { useContext, useLayoutEffect } from 'preact/hooks';
import type { Action } from '../actions/menu.tsx';
import { isPhoneLayout } from '../theme/phone-layout.ts';

interface ScreenOffer {
  mainAction?: Action;
  PageFilter?: ComponentType;
}

export interface ScreenLists extends ScreenOffer {
  count: Signal<number>;
  hasOne: ReadonlySignal<boolean>;
}

/** A card clears it: a list inside a card is a part of a dashboard, and not what the screen is about. */
export const ScreenContext = createContext<ScreenLists | undefined>(undefined);

/** What a screen hands to its only list: the main action to repeat, and on a phone the page's filter to fold away. */
export function useScreenOffer(): ScreenOffer {
  const screen = useContext(ScreenContext);
  const count = screen?.count;
  useLayoutEffect(() => {
    if (!count) return undefined;
    count.value += 1;
    return () => void (count.value -= 1);
  }, [count]);
  // Asked for only when needed: whatever has to know whether it stands alone is drawn a second time.
  return {
    get mainAction() {
      return screen?.hasOne.value ? screen.mainAction : undefined;
    },
    get PageFilter() {
      return isPhoneLayout.value && screen?.hasOne.value ? screen.PageFilter : undefined;
    },
  };
}
