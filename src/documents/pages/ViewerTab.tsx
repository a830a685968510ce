import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { ApiError } from '../../core/api/ApiError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { SourceRegion } from '../../core/contracts/sourceRegions.ts';
import type { PrintedText } from '../../core/pdf/printedText.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useDocumentAddress } from '../useDocumentAddress.ts';
import { PdfViewer } from '../viewer/onDemand.ts';
import type { PageRegion, PlacedRectangle } from '../viewer/PageRegion.ts';
import { isNameless } from './isNameless.ts';
import { RegionEditor } from './RegionEditor.tsx';
import { RegionList } from './RegionList.tsx';
import type { EditedRegion } from './regionForm.ts';
import { regionQuery, regionsQuery } from './regionQueries.ts';
import { useRedraw } from './useRedraw.ts';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly user: User;
}

/** Shows a document, with the regions of the current page beside it. */
export function ViewerTab({ projectId, document, user }: Props) {
  const { t } = useTexts();
  const isAdmin = user.role === 'ADMIN';
  const address = useDocumentAddress();
  const [pdfPage, setPdfPage] = useState(address.page);
  const [listPage, setListPage] = useState(1);
  const [printed, setPrinted] = useState<{ readonly page: number; readonly textIn: PrintedText }>();
  const [focused, setFocused] = useState<SourceRegion | null>(null);
  const [opened, setOpened] = useState<EditedRegion>();
  const redraw = useRedraw();
  const form = useGuardedPart();

  const list = useQuery({
    ...regionsQuery(projectId, document.id, pdfPage ?? 1, listPage),
    enabled: pdfPage !== undefined,
  });
  const asked = useQuery({
    ...regionQuery(projectId, document.id, address.region ?? 'none'),
    enabled: address.region !== undefined,
  });
  const showAsked = useEffectEvent(() => {
    if (asked.data && asked.data.id !== focused?.id) setFocused(asked.data);
  });
  const askedId = asked.data?.id;
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the region may turn the page
  useEffect(() => showAsked(), [askedId]);

  function close() {
    setOpened(undefined);
    redraw.end();
  }

  function closeSaved() {
    // Keeps the form open if the user has drawn another area during the save, since that area isn't stored yet.
    setOpened((latest) => (latest === opened ? undefined : latest));
    redraw.end();
  }

  /**
   * `then` runs while no form is open, since it may change the address. The guard of unsaved changes would prevent
   * that if the next form contains restored input.
   */
  function open(region: SourceRegion, then?: () => void) {
    // Always a new object, so that the viewer shows the region again even if it is already focused.
    const show = () => setFocused({ ...region });
    if (opened?.region?.id === region.id) return show();
    form.askBefore(() => {
      flushSync(close);
      then?.();
      flushSync(() => {
        if (isAdmin) setOpened({ region });
        show();
      });
    });
  }

  function takeDrawn(drawn: PlacedRectangle) {
    if (redraw.isOn && opened?.region) {
      // A region can't be moved to another page.
      if (drawn.pageNumber !== opened.region.pageNumber) return redraw.refuse();
      redraw.end();
      setOpened({ ...opened, drawn });
    } else if (opened && !opened.region) setOpened({ drawn });
    else form.askBefore(() => setOpened({ drawn }));
  }

  const regions = placeRegions(list.data?.items ?? [], asked.data, opened);
  return (
    <div className="document-viewer">
      <div>
        {redraw.isOn && (
          <div className="redraw-hint" ref={redraw.hint} tabIndex={-1} role="status">
            {redraw.isRefused && <ErrorAlert error={new ApiError(400, 'PDF_REGION_INVALID')} />}
            <p>{t('documents.redrawHint')}</p>
            <button type="button" onClick={redraw.end}>
              {t('cancel')}
            </button>
          </div>
        )}
        <PdfViewer
          projectId={projectId}
          documentId={document.id}
          pageCount={document.pageCount}
          admin={isAdmin}
          regions={regions}
          focusedRegion={focused}
          initialPage={address.page}
          selectRequest={redraw.request}
          onPage={(page) => {
            setPdfPage(page);
            setListPage(1);
          }}
          onText={
            list.data?.items.some(isNameless) ? (page, textIn) => setPrinted({ page, textIn }) : undefined
          }
          onSelect={takeDrawn}
          onRegion={({ id }) => {
            const region = [...(list.data?.items ?? []), asked.data].find((one) => one?.id === id);
            if (region) open(region);
          }}
        />
      </div>
      <div className="document-regions">
        {opened && (
          <DirtyFlagContext value={form.report}>
            <RegionEditor
              key={opened.region?.id ?? 'new'}
              projectId={projectId}
              documentId={document.id}
              edited={opened}
              isAway={redraw.isOn}
              onDone={closeSaved}
              onCancel={() => form.askBefore(close)}
              onRedraw={redraw.begin}
              onDeleted={() => {
                flushSync(() => {
                  close();
                  setFocused(null);
                });
                address.change({ region: null });
              }}
            />
          </DirtyFlagContext>
        )}
        <RegionList
          key={pdfPage}
          projectId={projectId}
          documentId={document.id}
          query={list}
          page={listPage}
          onPage={setListPage}
          textIn={printed?.page === pdfPage ? printed?.textIn : undefined}
          focusedId={focused?.id}
          isAdmin={isAdmin}
          onOpen={(region) =>
            open(region, () => address.change({ page: region.pageNumber, region: region.id }))
          }
        />
        {address.region && !asked.data && <QueryState query={asked} />}
      </div>
    </div>
  );
}

/**
 * Returns the regions that the viewer draws: those in the list, the one in the address, and the area that was just
 * drawn.
 */
function placeRegions(
  listed: readonly SourceRegion[],
  asked: SourceRegion | undefined,
  opened: EditedRegion | undefined,
): readonly PageRegion[] {
  const regions = new Map<string, PageRegion>();
  for (const region of [...(asked ? [asked] : []), ...listed]) regions.set(region.id, region);
  const id = opened?.region?.id ?? '';
  if (opened?.drawn) regions.set(id, { id, note: opened.region?.note, ...opened.drawn });
  return [...regions.values()];
}
