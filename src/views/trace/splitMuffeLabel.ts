import { cleanLabel } from '../../core/display/cleanLabel.ts';

/** Splits a closure's name, which starts with its manhole: "S 12 · Muffe 3". */
export function splitMuffeLabel(label: string | null | undefined) {
  const cleaned = cleanLabel(label, 'Muffe');
  const [first = '', ...others] = cleaned.split(/\s*[·/]\s*/).filter((part) => part !== '');
  return others.length > 0
    ? { schachtNumber: first, designation: others.join(' · ') }
    : { schachtNumber: '', designation: cleaned };
}
