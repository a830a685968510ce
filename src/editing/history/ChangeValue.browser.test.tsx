import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import german from '../../translations/de.json';
import { ChangeValue } from './ChangeValue.tsx';

const id = 'de000000-0000-4000-8000-000000000001';
const { auditFields } = german;

it.each<[value: unknown, field: string, text: string]>([
  [null, '', german.notSpecified],
  [false, '', german.no],
  [52.5012345, 'latitude', '52,5012345'],
  [0, '', '0'],
  ['CABLE', 'code', german.network.checklist.CABLE],
  ['CABLE', 'itemCode', german.checklist.CABLE],
  ['COMPLETED_WITH_ISSUES', 'status', german.statuses.COMPLETED_WITH_ISSUES],
  ['REJECTED', 'status', german.stage322.reportStatus.REJECTED],
  ['CABLE_LABEL_MISSING', '', german.issueCodes.CABLE_LABEL_MISSING],
  ['OPEN', 'name', 'OPEN'],
  [id, 'lineIdentifier', german.notSpecified],
  [undefined, '', ''],
  [{ kvzId: id, before: {}, after: { number: 'A 1' } }, '', 'VorherNachherNummerA 1'],
  [{ tubeIds: Array(256).fill(id) }, '', `${auditFields.tubeIds}256`],
  [{ pairs: [{ count: 2 }] }, '', `${auditFields.pairs}1${auditFields.count}2`],
])('shows the value %j of the field "%s" as "%s"', async (value, field, text) => {
  renderForTest(
    <div role="status">
      <ChangeValue value={value} field={field} />
    </div>,
  );
  await expect.poll(() => page.getByRole('status').element().textContent).toBe(text);
});
