import { expect, it } from 'vitest';
import { ApiError } from '../../core/api/ApiError.ts';
import { openSection } from '../../editing/openSection.ts';
import { projectSections } from '../project/projectSections.ts';
import { askedKvzSection, kvzSections } from './kvzSections.ts';

it('opens the sections of administrators only for them, and refuses unknown sections', () => {
  const refusedOf = (sections: Parameters<typeof openSection>[0], role: 'ADMIN' | 'EMPLOYEE') =>
    Object.keys(sections).filter((section) => openSection(sections, section, role) instanceof ApiError);
  expect(refusedOf(projectSections, 'EMPLOYEE')).toEqual([
    'evs',
    'reference',
    'projectAudit.section',
    'members',
    'projectSettings',
    'technicalChanges',
  ]);
  expect(refusedOf(kvzSections, 'EMPLOYEE')).toEqual(['details']);
  expect([...refusedOf(projectSections, 'ADMIN'), ...refusedOf(kvzSections, 'ADMIN')]).toEqual([]);
  for (const unknown of ['nothing', 'constructor', '']) {
    expect(openSection(projectSections, unknown, 'ADMIN')).toMatchObject({ status: 404, code: 'NOT_FOUND' });
  }
});

it.each([
  ['photos', 'history', 'photos'],
  [undefined, 'history', 'history'],
  [undefined, 'photos', undefined],
  [undefined, null, undefined],
])('the path section %s with the view %s opens %s', (section, view, asked) => {
  expect(askedKvzSection(section, view)).toBe(asked);
});
