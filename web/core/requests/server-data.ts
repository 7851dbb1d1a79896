import { createModuleData } from './module-data.ts';

/** For requests that name no company: the token tells whose they are. */
export const serverData = createModuleData();
