import { Suspense } from 'react';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { currentDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { firstWords } from './firstWords.ts';
import { screen } from './lazyScreens.ts';

function takeKeys(field: HTMLTextAreaElement) {
  // A phone's keyboard would cover the page.
  if (currentDeviceClass() !== 'mobile') field.focus();
  return () => {
    firstWords.typed = field.value;
  };
}

const ChatPage = screen('ChatPage');

export const ChatRoute = () => (
  <Suspense
    fallback={
      <LoadingLine>
        <textarea
          ref={takeKeys}
          className="visuallyHidden"
          // The line around it appears a moment later, and could not have the focus before.
          style={{ visibility: 'visible' }}
          aria-label="Message Ostrel"
        />
      </LoadingLine>
    }
  >
    <ChatPage />
  </Suspense>
);
