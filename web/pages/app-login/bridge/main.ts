/*
 * Connects the session bridge to the window's messages and tells an embedding page when it is
 * ready.
 */
import { answerBridgeMessage } from './bridge-messages.ts';

addEventListener('message', ({ origin, data, source }) => {
  const answer = source && answerBridgeMessage(origin, data);
  if (answer) source.postMessage(answer, { targetOrigin: origin });
});

// Must come after the listener is added, since the parent may send its request as soon as it hears
// this.
if (parent !== window) parent.postMessage({ type: 'vexla-auth-bridge-ready' }, '*');
