import { defineArea } from './area.ts';
import { pictureReply } from './files.ts';
import { publicRoute } from './route.ts';

export const mediaArea = defineArea({
  prefix: '/api/media',
  modules: [],
  routes: [publicRoute('GET /:fileName', (context) => pictureReply(context, context.params.fileName))],
});
