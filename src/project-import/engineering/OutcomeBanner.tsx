import { CircleCheck, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly success: string;
  readonly failure: string | undefined;
  readonly onClose: () => void;
  /** Where one goes on after a success. */
  readonly children?: ReactNode;
}

/** How the last change ended. It stays in sight wherever among the tasks that was. */
export function OutcomeBanner({ success, failure, onClose, children }: Props) {
  const { t } = useTexts();
  const close = (
    <IconButton icon={X} label={t('projectImport.engineering.actions.close')} onPress={onClose} />
  );
  return (
    <div className="import-review-outcome">
      <div role="status">
        {success && !failure && (
          <p className="import-outcome-done">
            <CircleCheck size={20} aria-hidden />
            <span>{success}</span>
            {children}
            {close}
          </p>
        )}
      </div>
      {failure && (
        <div role="alert">
          <span>{failure}</span>
          {close}
        </div>
      )}
    </div>
  );
}
