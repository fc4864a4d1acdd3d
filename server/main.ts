// Starts the demo server and says where the app is and who can sign in.
import { enterprises, people } from './enterprise/people'
import { serve } from './http/serve'

/**
 * Starts the server on PORT, or on 8080 when that is unset, then prints the address and a line for
 * each person. A failed start lands in the catch, which turns known error codes into advice.
 */
const port = Number(process.env.PORT || 8080)

try {
  const { url } = await serve({ port, app: 'dist/app' })
  console.log(`\n  ${url}\n\n  Password of every account: ${process.env.DEMO_PASSWORD || 'demo1234'}\n`)
  for (const { USERNAME, NAME, DEPARTMENT_NAME, POST_NAME, CORPINFO_ID } of people) {
    // People of an enterprise that isn't open are listed with its name instead of their
    // department.
    const place = enterprises[CORPINFO_ID]?.state === 'open' ? DEPARTMENT_NAME : enterprises[CORPINFO_ID]?.name
    console.log(`  ${USERNAME}  ${NAME}　${place}　${POST_NAME}`)
  }
  console.log('\n  Ctrl+C stops it.\n')
} catch (error) {
  const { code, message } = error as NodeJS.ErrnoException
  if (code === 'EADDRINUSE') console.error(`Port ${port} is taken by another program. Choose another one: PORT=${port + 1} npm start`)
  else if (code === 'EACCES') console.error(`Port ${port} needs special rights. Choose one above 1023: PORT=8080 npm start`)
  else if (code === 'ERR_SOCKET_BAD_PORT') console.error(`PORT must be a number from 1 to 65535, not "${process.env.PORT}".`)
  else console.error(`The server can't start: ${message}`)
  // Setting the code, rather than calling `process.exit`, lets pending output finish.
  process.exitCode = 1
}
