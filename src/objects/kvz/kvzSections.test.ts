import { expect, it } from 'vitest';
import { ApiError } from '../../core/api/ApiError.ts';
import { openSection } from '../../editing/openSection.ts';
import { projectSections } from '../project/projectSections.ts';
import { askedKvzSection, kvzSections } from './kvzSections.ts';

it('keeps the office’s sections from everybody else, and knows no others', () => {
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
])('path section %s with view %s asks for %s', (section, view, asked) => {
  expect(askedKvzSection(section, view)).toBe(asked);
});
