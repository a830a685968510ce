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

it('says each thing once, with the ends that it is true of', () => {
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

it('says it once in Russian, too, where its two codes read apart', async () => {
  onTestFinished(async () => {
    await texts.changeLanguage('de');
  });
  await texts.changeLanguage('ru');
  expect(listIssues([issue('CABLE_LENGTH_MISSING', 'B'), issue('CABLE_LABEL_MISSING', 'B')])).toEqual([
    'Конец кабеля B: Нет метки метража кабеля',
  ]);
});
