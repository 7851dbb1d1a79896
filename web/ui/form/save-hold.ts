import type { FormStatus } from './use-form.ts';

/**
 * Texts that were typed in full and left while their lists were on the way: a save waits for what they stand for. Until
 * then it has sent nothing, and can be given up.
 */
export interface SaveHold {
  texts: Set<Promise<void>>;
  /** Answers whether the form is still to be saved. */
  settle: () => Promise<boolean>;
  /** Answers whether a save was waiting. */
  giveUp: () => boolean;
}

function createHold({ mounted, hold: { busy } }: FormStatus): SaveHold {
  const texts = new Set<Promise<void>>();
  let giveUp: (() => void) | undefined;

  return {
    texts,
    async settle() {
      const focused = document.activeElement;
      const { promise: givenUp, resolve } = Promise.withResolvers<boolean>();
      giveUp = () => resolve(true);
      busy.value = true;
      const isGivenUp = await Promise.race([givenUp, Promise.all(texts).then(() => false)]);
      giveUp = undefined;
      busy.value = false;
      if (isGivenUp || mounted.size === 0) return false;
      const { activeElement } = document;
      // Whoever has gone on to another field isn't done, and whoever is asked about leaving may not want it saved.
      return (
        activeElement === focused ||
        (!activeElement?.closest('.overlay-question') &&
          ![...mounted].some(({ element }) => element?.contains(activeElement)))
      );
    },
    giveUp() {
      giveUp?.();
      return giveUp !== undefined;
    },
  };
}

export function holdSave(form: FormStatus, choice: Promise<void>) {
  const hold = (form.hold.current ??= createHold(form));
  hold.texts.add(choice);
  void choice.then(() => {
    hold.texts.delete(choice);
    if (hold.texts.size === 0) form.hold.current = undefined;
  });
}

/** For the frame around a form. Closing in the middle of a save would hide its outcome. */
export const mayClose = (form: FormStatus) => !form.busy.value || form.hold.current?.giveUp() === true;
