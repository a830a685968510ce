import { useMemo } from 'react';
import type { PreviewModel } from '../../core/contracts/importPreview.ts';
import type { ImportSession, PopReview } from '../../core/contracts/projectImports.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';
import type { SendReview } from '../shared/SendReview.ts';
import { AutoPopReview } from './AutoPopReview.tsx';
import { indexPreview } from './indexPreview.ts';
import { PreviewFacts } from './PreviewFacts.tsx';
import { PreviewLists } from './PreviewLists.tsx';
import { UnmatchedReferences } from './UnmatchedReferences.tsx';
import './preview.css';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly popReviewBusy: boolean;
  readonly onPopReview: SendReview<PopReview>;
  readonly onShowInPdf: ShowInPdf | undefined;
}

const nothing: PreviewModel = {
  project: { name: '', locality: '' },
  pops: [],
  kvzs: [],
  muffes: [],
  evsUnits: [],
  cables: [],
  muffePlans: [],
  popPlans: [],
};

/** Shows the project that the import would create. */
export function PreviewStep({ session, online, popReviewBusy, onPopReview, onShowInPdf }: Props) {
  const model = session.previewModel ?? nothing;
  const index = useMemo(() => indexPreview(model), [model]);
  const review = { isDisabled: !online || popReviewBusy, onReview: onPopReview };
  return (
    <>
      {session.sourceMetadata.popAutoCreated &&
        model.pops.map((pop) => (
          <AutoPopReview
            key={pop.key}
            pop={pop}
            model={model}
            reviewed={session.sourceMetadata}
            {...review}
          />
        ))}
      {index.unmatchedPopKeys.length > 0 && (
        <UnmatchedReferences keys={index.unmatchedPopKeys} pops={model.pops} {...review} />
      )}
      <PreviewFacts session={session} />
      <PreviewLists index={index} onShowInPdf={onShowInPdf} />
    </>
  );
}
