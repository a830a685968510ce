import { Check, Copy } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

const thanksMs = 2500;

export function CopyButton({ text }: { readonly text: string }) {
  const { t } = useTexts();
  const [copiedAt, setCopiedAt] = useState<number>();
  useEffect(() => {
    if (copiedAt === undefined) return;
    const timer = setTimeout(() => setCopiedAt(undefined), thanksMs);
    return () => clearTimeout(timer);
  }, [copiedAt]);

  async function copy() {
    try {
      await navigator.clipboard.writeText(text);
      setCopiedAt(Date.now());
    } catch {
      // The user can still select and copy the text in the field beside the button.
    }
  }

  const Icon = copiedAt === undefined ? Copy : Check;
  return (
    <button type="button" onClick={() => void copy()}>
      <Icon size={20} aria-hidden />
      {t(copiedAt === undefined ? 'photos.storage.copyUri' : 'photos.storage.copiedUri')}
    </button>
  );
}
