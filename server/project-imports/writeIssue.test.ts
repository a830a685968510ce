/*
 * Checks that the German and Russian translations, merged with their extra texts, name every code
 * that has a message in writeIssue.ts.
 */
import { expect, test } from 'vitest';
import german from '../../src/translations/de.json' with { type: 'json' };
import { germanExtras, russianExtras } from '../../src/translations/extraTexts.ts';
import russian from '../../src/translations/ru.json' with { type: 'json' };
import { issueCodes } from './writeIssue.ts';

test.each([
  ['German', german, germanExtras],
  ['Russian', russian, russianExtras],
])('has a name for every issue code in %s', (_, catalogue, extras) => {
  const names = { ...catalogue.projectImport.excel.issueCodes, ...extras.projectImport.excel.issueCodes };
  // Comparing with an empty list makes a failure show the codes without a name.
  expect(issueCodes.filter((code) => !Object.hasOwn(names, code))).toEqual([]);
});
