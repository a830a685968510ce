import { expect, it } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { PartialPdfAnalysis, ProjectImportDraft } from '../../core/contracts/projectImports.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { UploadStep, type UploadStepProps } from './UploadStep.tsx';

const idle: UploadStepProps = {
  format: 'excel',
  onFormatChange: () => {},
  selectedFile: undefined,
  onSelectFile: () => {},
  onUpload: () => {},
  onCancelUpload: () => {},
  uploading: false,
  online: true,
  errorMessage: undefined,
  partialAnalysis: undefined,
  partialReviewBusy: false,
  onPartialReview: () => {},
  onPopReview: () => {},
  onResumeDraft: () => {},
  onOpenProject: () => {},
  onDraftEnded: () => {},
};

const draft: ProjectImportDraft = {
  sessionId: 'import-1',
  projectName: '',
  sourceFilename: 'Lindenhof.xlsx',
  displayStage: 'NEEDS_REVIEW',
  createdAt: '2026-05-04T08:00:00.000Z',
  updatedAt: '2026-05-04T08:00:00.000Z',
  errorCount: 2,
  warningCount: 0,
  counts: { kvzs: 4, muffes: 0 },
  canResume: true,
  canCancel: true,
  canDelete: true,
};

const button = (name: string | RegExp) => page.getByRole('button', { name });
const fileInput = () => document.querySelector<HTMLInputElement>('input[type="file"]');

it('accepts the same workbook again after the user has corrected it', async () => {
  const chosen: (string | undefined)[] = [];
  renderWithServer(<UploadStep {...idle} onSelectFile={(file) => chosen.push(file?.name)} />, () => ({
    items: [],
  }));
  await expect.element(page.getByText(/^Noch keine gespeicherten/)).toBeVisible();
  const input = fileInput();
  if (!input) throw new Error('No input');
  const workbook = new File(['a'], 'Lindenhof.xlsx');
  await userEvent.upload(input, workbook);
  expect(input.value).toBe('');
  await userEvent.upload(input, workbook);
  expect(chosen).toEqual(['Lindenhof.xlsx', 'Lindenhof.xlsx']);
});

it('accepts a dropped file unless an upload is in flight, and uploads only a valid file', async () => {
  const dropped: (string | undefined)[] = [];
  const onSelectFile = (file: File | undefined) => dropped.push(file?.name);
  const { show } = renderWithServer(<UploadStep {...idle} onSelectFile={onSelectFile} />, () => ({
    items: [],
  }));
  const drop = (name: string) => {
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(new File(['a'], name));
    const zone = document.querySelector('.import-drop');
    zone?.dispatchEvent(new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer }));
  };
  await expect.element(button('Hochladen & prüfen')).toBeDisabled();
  drop('plan.pdf');
  show(<UploadStep {...idle} onSelectFile={onSelectFile} uploading />);
  await expect.element(button(/^Wird hochgeladen/)).toBeDisabled();
  drop('late.xlsx');
  expect(dropped).toEqual(['plan.pdf']);

  show(<UploadStep {...idle} selectedFile={new File(['a'], 'plan.pdf')} />);
  await expect.element(page.getByRole('alert')).toHaveTextContent('Bitte wählen Sie eine .xlsx-Datei.');
  await expect.element(button('Hochladen & prüfen')).toBeDisabled();
  show(<UploadStep {...idle} selectedFile={new File(['a'], 'plan.xlsx')} />);
  await expect.element(button('Hochladen & prüfen')).toBeEnabled();
  show(<UploadStep {...idle} selectedFile={new File(['a'], 'plan.xlsx')} online={false} />);
  await expect.element(button('Hochladen & prüfen')).toBeDisabled();
});

it('reports that the list of imports could not be loaded, and retries', async () => {
  let reads = 0;
  renderWithServer(<UploadStep {...idle} />, () => {
    reads += 1;
    return reads === 1 ? new Response('{}', { status: 500 }) : { items: [draft] };
  });
  await expect.element(page.getByRole('alert')).toBeVisible();
  expect(page.getByText(/^Noch keine gespeicherten/).query()).toBeNull();
  await button('Erneut versuchen').click();
  await expect.element(page.getByText('Lindenhof.xlsx · Fehler: 2 · Warnungen: 0 · KVz: 4')).toBeVisible();
});

it.each([
  ['a refusal', 503],
  ['the page of a hotspot', 200],
])('reports that the template could not be downloaded: the answer is %s', async (_, status) => {
  renderWithServer(<UploadStep {...idle} />, (to) =>
    to.endsWith('/template/excel') ? new Response('<html>', { status }) : { items: [] },
  );
  await button(/^Excel-Vorlage/).click();
  await expect.element(page.getByRole('alert')).toHaveTextContent(/konnte nicht ausgeführt werden/);
});

it('asks before it cancels an import, and closes that import even if the answer was lost', async () => {
  const ended: string[] = [];
  let items = [draft];
  const { sent } = renderWithServer(<UploadStep {...idle} onDraftEnded={(id) => ended.push(id)} />, (to) => {
    if (to.startsWith('GET')) return { items };
    items = [{ ...draft, displayStage: 'CANCELLED', canCancel: false, canResume: false }];
    throw new TypeError('Failed to fetch');
  });
  await button('Import abbrechen').click();
  const dialog = page.getByRole('dialog', { name: 'Import abbrechen' });
  await expect.element(dialog).toHaveTextContent('Lindenhof.xlsx');
  await dialog.getByRole('button', { name: 'Nein' }).click();
  expect(sent).toEqual([]);

  await button('Import abbrechen').click();
  await dialog.getByRole('button', { name: 'Bestätigen' }).click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(sent).toEqual([{ to: 'POST /api/project-imports/import-1/cancel', body: {} }]);
  expect(ended).toEqual(['import-1']);
  expect(page.getByRole('alert').query()).toBeNull();
});

const analysis: PartialPdfAnalysis = {
  sessionId: 'import-2',
  reviewRevision: 0,
  modelHash: 'hash',
  pageCount: 1,
  issues: ['TOPOLOGY_NOT_VERIFIED'],
  popNodes: [],
  candidates: [
    { id: 'm1', kind: 'MUFFE', label: 'M1', page: 1, x: 0, y: 0 },
    { id: 'kvz-1', kind: 'KVZ', label: 'KVz 1', page: 1, x: 0, y: 0 },
    { id: 'kvz-2', kind: 'KVZ', label: 'KVz 2', page: 1, x: 0, y: 0 },
    { id: 'kvz-3', kind: 'KVZ', label: 'KVz 3', page: 2, x: 0, y: 0 },
    { id: 'evs', kind: 'EVS', label: 'EVS 1', page: 1, x: 0, y: 0 },
  ],
  cables: [
    {
      ...{ id: 'vk', label: 'VK 1', rezizCount: 24, ductCount: null, ductDiameterMm: null },
      ...{ ductColor: '', printedLengthMeters: null },
    },
  ],
  rezizAssignments: [],
  connections: [
    {
      ...{ id: 'a', sourceId: 'm1', targetId: 'kvz-1', page: 1, segmentIds: ['1', '2'] },
      ...{ reviewStatus: 'REVIEW_REQUIRED', cableId: 'vk' },
    },
  ],
};

it('corrects the target of a presumed connection, and keeps the input after a refusal', async () => {
  const sent: unknown[] = [];
  const answers = [false, true];
  const withAnalysis = (partialAnalysis: PartialPdfAnalysis) => (
    <UploadStep
      {...idle}
      format="pdf"
      partialAnalysis={partialAnalysis}
      onPartialReview={(review, onDone) => {
        sent.push(review);
        if (answers.shift()) onDone?.();
      }}
    />
  );
  const { show } = renderWithServer(withAnalysis(analysis), () => ({ items: [] }));
  await expect.element(page.getByRole('heading', { name: 'PDF teilweise gelesen' })).toHaveFocus();
  const target = page.getByLabelText('Zielobjekt korrigieren');
  const correct = button('Korrigieren');
  await expect.element(correct).toBeDisabled();
  expect([...target.element().querySelectorAll('option')].map((option) => option.text)).toEqual([
    'KVz 1',
    'KVz 2',
  ]);

  await target.selectOptions('KVz 2');
  await page.getByLabelText('Kabel der Verbindung').selectOptions('unbekannt');
  await correct.click();
  const correction = { decision: 'CORRECT', connectionId: 'a', targetId: 'kvz-2', cableId: '' };
  expect(sent).toEqual([correction]);
  await expect.element(target).toHaveValue('kvz-2');
  await correct.click();
  expect(sent).toEqual([correction, correction]);

  const [connection] = analysis.connections;
  if (!connection) throw new Error('No connection');
  show(withAnalysis({ ...analysis, connections: [{ ...connection, cableId: null }] }));
  await expect.element(target).toHaveValue('kvz-1');
});

it('shows the target and cable of a connection even if they can’t be chosen, but no link to a rejected POP', async () => {
  const connections = analysis.connections.map((one) => ({ ...one, targetId: 'evs', cableId: 'removed' }));
  const popNodes = [
    { id: 'p', designation: 'PoP-3', physicalType: 'POP', reviewStatus: 'REJECTED' } as const,
  ];
  const popReferences = [{ id: 'r', text: 'PoP 3', page: 1, linkedPopNodeId: 'p' }];
  const partialAnalysis = { ...analysis, connections, popNodes, popReferences };
  renderWithServer(<UploadStep {...idle} format="pdf" partialAnalysis={partialAnalysis} />, () => ({
    items: [],
  }));
  await expect.element(page.getByLabelText('Zielobjekt korrigieren')).toHaveValue('evs');
  await expect.element(page.getByLabelText('Kabel der Verbindung')).toHaveValue('removed');
  await page.getByText(/^Nicht zugeordnete/).click();
  await expect.element(button('Verknüpfung bestätigen')).toBeDisabled();
});
