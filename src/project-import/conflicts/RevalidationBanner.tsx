import { CircleCheck, TriangleAlert } from 'lucide-react';
import { useEffect, useRef } from 'react';
import type { RevalidationResult } from '../../core/contracts/importWorkbook.ts';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** Shows how the last decision has changed the numbers of errors and warnings. */
export function RevalidationBanner({ result }: { readonly result: RevalidationResult }) {
  const { t } = useTexts();
  const banner = useRef<HTMLParagraphElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each decision has its own result
  useEffect(() => {
    // The form that had the focus has closed, so the user continues here.
    takeLostFocus(banner.current, { preventScroll: true });
  }, [result]);
  const { canApply, resolvedErrorsCount, errorCount, warningCount, newErrorsCount } = result;
  const Icon = canApply ? CircleCheck : TriangleAlert;
  const summary = t('projectImport.conflicts.revalidationSummary', {
    resolved: resolvedErrorsCount,
    remaining: errorCount,
    warnings: warningCount,
  });
  return (
    <p
      ref={banner}
      role="status"
      tabIndex={-1}
      className={`import-revalidation ${canApply ? 'done-note' : 'work-warning'}`}
    >
      <Icon size={20} aria-hidden />
      <span>
        {summary}
        {newErrorsCount > 0 &&
          ` · ${t('projectImport.conflicts.newErrorsDetected', { count: newErrorsCount })}`}
      </span>
    </p>
  );
}
