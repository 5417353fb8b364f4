// Every file that names a `sender`.
import './client.ts';
import './drinks/client.ts';
import './feelings/client.ts';
import './medicines/client.ts';
import './remedies/client.ts';
import './symptoms/client.ts';
import './symptoms/drawing/client.ts';
