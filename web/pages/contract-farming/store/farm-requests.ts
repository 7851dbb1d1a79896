import { createModuleData } from '#core/module-data.ts';

/** Requests that name no company. A push of the farm records changes nothing else that the page has read. */
export const manageData = createModuleData({
  changes: {
    '/contract-farming/fm-blob': [],
    '/contract-farming/workers': ['/contract-farming/workers'],
  },
});
