const GSM_BASIC = /[A-Za-z0-9 \r\n"@£$¥èéùìòÇØøÅå_ΦΓΛΩΠΨΣΘΞÆæßÉ!#¤%&'()*+,\-./:;<=>?¡ÄÖÑÜ§¿äöñüà]/u;
/** These are sent with an escape before them, so each counts twice. */
const GSM_EXTENSION = /[\^{}\\[~\]|€]/u;

/** How many SMS a text needs. One character outside the GSM alphabet (`bad`) cuts a message from 160 to 70. */
export function smsMeter(text: string) {
  const characters = Array.from(text);
  const bad = characters.find((character) => !GSM_BASIC.test(character) && !GSM_EXTENSION.test(character)) ?? '';
  const gsm = !bad;
  const len = text.length + (gsm ? characters.filter((character) => GSM_EXTENSION.test(character)).length : 0);
  const [single, part] = gsm ? [160, 153] : [70, 67];
  return { len, parts: len <= single ? 1 : Math.ceil(len / part), gsm, bad };
}
