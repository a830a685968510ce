import { expect, it, onTestFinished } from 'vitest';
import type { CableWorkIssue } from '../../../core/contracts/muffe.ts';
import { texts } from '../../../translations/texts.ts';
import { listIssues } from './listIssues.ts';

const issue = (code: CableWorkIssue['code'], side?: 'A' | 'B', active = true): CableWorkIssue => ({
  id: `${code}${side}`,
  code,
  active,
  ...(side && { side }),
});

it('lists each problem once, with the ends that it concerns', () => {
  const issues = [
    issue('CABLE_LABEL_MISSING', 'B'),
    issue('CABLE_LENGTH_MISSING', 'A'),
    issue('CABLE_LABEL_MISSING', 'A', false),
    issue('CABLE_MARKER_ERROR', 'B'),
  ];
  expect(listIssues(issues)).toEqual([
    'Kabelende A, B: Kabellängenmarkierung fehlt',
    'Kabelende B: Fehler der Werksmarkierung gemeldet',
  ]);
  expect(listIssues([issue('CABLE_LENGTH_MISSING')])).toEqual(['Kabellängenmarkierung fehlt']);
});

it('lists a problem only once in Russian, too, although the texts of its two codes differ there', async () => {
  onTestFinished(async () => {
    await texts.changeLanguage('de');
  });
  await texts.changeLanguage('ru');
  expect(listIssues([issue('CABLE_LENGTH_MISSING', 'B'), issue('CABLE_LABEL_MISSING', 'B')])).toEqual([
    'Конец кабеля B: Нет метки метража кабеля',
  ]);
});
