import { expect, it } from 'vitest';
import { cableColorStyle, tubeColor } from './cableColors.ts';

const orange = cableColorStyle('ORANGE');

it.each(['green', '', 'toString', null, undefined])('cableColorStyle finds no colour for %j', (code) => {
  expect(cableColorStyle(code)).toBeUndefined();
});

it('cableColorStyle returns the colours of a cable', () => {
  expect(cableColorStyle('GREEN')).toEqual({ code: 'GREEN', hex: '#1e823c', border: '#145c2a' });
});

it.each([
  [1, orange, 'RED'],
  [4, orange, 'YELLOW'],
  [12.9, undefined, 'PINK'],
  [25, undefined, 'RED'],
  [null, orange, 'ORANGE'],
  [0, orange, 'ORANGE'],
  [Number.NaN, undefined, 'BLUE'],
  [undefined, undefined, 'BLUE'],
])('tube %s of a cable with the style %o is %s', (tubeNumber, cableStyle, code) => {
  expect(tubeColor(tubeNumber, cableStyle)).toMatchObject({ code, style: cableColorStyle(code) });
});

it('tubeColor contains a line colour for each appearance', () => {
  expect(tubeColor(4)).toMatchObject({ strokeLight: '#ca8a04', strokeDark: '#facc15' });
});
