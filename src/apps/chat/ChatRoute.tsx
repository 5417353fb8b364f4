import { type KeyboardEvent, Suspense } from 'react';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { currentDeviceClass, hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';
import { firstWords } from './firstWords.ts';
import { screen } from './lazyScreens.ts';

function takeKeys(field: HTMLTextAreaElement) {
  // A phone's keyboard would cover the page.
  if (currentDeviceClass() !== 'mobile') field.focus();
  const { pathname } = location;
  return () => {
    firstWords.typed = field.value;
    firstWords.chat = pathname.split('/')[2] || null;
    firstWords.wasLeft = location.pathname !== pathname;
  };
}

/** As in the message box, Enter ends a message. On a phone it starts a new line. */
function endMessage(event: KeyboardEvent<HTMLTextAreaElement>) {
  const { key, shiftKey, nativeEvent, currentTarget: field } = event;
  if (key !== 'Enter' || shiftKey || nativeEvent.isComposing || hasTouchScreen()) return;
  event.preventDefault();
  if (field.value.trim()) firstWords.sent.push(field.value);
  field.value = '';
}

const ChatPage = screen('ChatPage');

export const ChatRoute = () => (
  <Suspense
    fallback={
      <LoadingLine>
        <textarea
          ref={takeKeys}
          onKeyDown={endMessage}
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
