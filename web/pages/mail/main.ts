import { isInForeignFrame } from '#core/surface/framing.ts';
import { showWayOut } from '#shell/frame/foreign-frame.tsx';
import { startMail } from './start-mail.tsx';

if (isInForeignFrame()) showWayOut();
else startMail().catch(reportError);
