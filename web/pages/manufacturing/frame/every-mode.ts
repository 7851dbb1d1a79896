import { plantModes } from './plant-mode.ts';

let loading: Promise<void> | undefined;

async function load(): Promise<void> {
  const [coffee, crushing] = await Promise.all([import('../coffee/modes.ts'), import('../crushing/modes.ts')]);
  plantModes.value = [...plantModes.peek(), ...coffee.modes, ...crushing.modes];
}

/** Adds the modes of coffee and crushing, without which the page of a factory or a restaurant begins. */
export function loadEveryMode(): Promise<void> {
  loading ??= load();
  return loading;
}
