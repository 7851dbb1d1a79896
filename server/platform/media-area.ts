/*
 * Answers a picture's address by passing its file name and the request's context to
 * `pictureReply`.
 */
import { defineArea } from './area.ts';
import { pictureReply } from './files.ts';
import { serveFile } from './serve.ts';

export const mediaArea = defineArea({
  modules: [],
  routes: [serveFile('/api/media/:fileName', (context) => pictureReply(context, context.params.fileName))],
});
