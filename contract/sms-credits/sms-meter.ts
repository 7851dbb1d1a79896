const NOT_GSM = /[^A-Za-z0-9 \r\n"@£$¥èéùìòÇØøÅå_ΦΓΛΩΠΨΣΘΞÆæßÉ!#¤%&'()*+,\-./:;<=>?¡ÄÖÑÜ§¿äöñüà^{}\\[~\]|€]/u;
/** These are sent with an escape before them, so each counts twice. */
const GSM_EXTENSION = /[\^{}\\[~\]|€]/gu;

/** How many SMS a text needs. One character outside the GSM alphabet (`bad`) cuts a message from 160 to 70. */
export function smsMeter(text = '') {
  const bad = NOT_GSM.exec(text)?.[0] ?? '';
  const gsm = !bad;
  const len = text.length + (gsm ? (text.match(GSM_EXTENSION)?.length ?? 0) : 0);
  const [single, part] = gsm ? [160, 153] : [70, 67];
  return { len, parts: len <= single ? 1 : Math.ceil(len / part), gsm, bad };
}
