import { expect, it } from 'vitest';
import { encodeDocumentMetadata } from './sendPdf.ts';

it.each([
  ['Plan', null],
  ['Überführung Süd – ???>>>', 'Кабель уложен'],
  ['Plan', 'ÿÿÿ'.repeat(700)],
])('encodes the title %j for a header without losing characters', (title, description) => {
  const metadata = { title, documentVersion: '1', description, originalName: 'Plan.pdf' };
  const header = encodeDocumentMetadata(metadata);
  expect(header).toMatch(/^[\w-]+$/);
  expect(Buffer.from(header, 'base64url').toString()).toBe(JSON.stringify(metadata));
});
