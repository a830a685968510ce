import { expect, it } from 'vitest';
import { cableColorStyle, tubeColor } from './cableColors.ts';

const orange = cableColorStyle('ORANGE');

it.each(['green', '', 'toString', null, undefined])('%j is no cable colour', (code) => {
  expect(cableColorStyle(code)).toBeUndefined();
});

it('paints a cable in its colour', () => {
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
])('tube %s of a cable %o is %s', (tubeNumber, cableStyle, code) => {
  expect(tubeColor(tubeNumber, cableStyle)).toMatchObject({ code, style: cableColorStyle(code) });
});

it('draws a tube in the line colour of each appearance', () => {
  expect(tubeColor(4)).toMatchObject({ strokeLight: '#ca8a04', strokeDark: '#facc15' });
});
